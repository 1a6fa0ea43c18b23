#pragma once
// The launcher's message box. It lies on a layer of its own: the loading window comes to the top of its layer with each
// new text, and would hide it.
//
//   UILoadTip::ShowMessageBox("网络异常，请重试", MessageShowType::TwoButton, StyleEnum::Style_Retry,
//                             [] { Retry(); }, FrameLoop::Quit);
#include "framework/Window.h"
#include "game/app/LoadStyle.h"

ENUM(MessageShowType, None, OneButton, TwoButton, ThreeButton)

class UILoadTip : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top};
  using Action = std::function<void()>;

  // Takes a text, or the key of one. The box closes before the action runs, which may ask the next question.
  static void ShowMessageBox(const std::string& text, MessageShowType type, StyleEnum style, Action confirm,
                             Action cancel = {});
  void OnRefresh() override;

 private:
  void OnClickPackageBtn() { Answer(OnOk); }
  void OnClickUpdateBtn() { Answer(OnOk); }
  void OnClickIgnoreBtn() { Answer(OnCancel); }
  void Answer(Action action);

  Action OnOk, OnCancel;
  Bound<Button> m_btnPackage{this, "BgImage/m_btnPackage", &UILoadTip::OnClickPackageBtn};
  Bound<Label> m_textTittle{this, "BgImage/m_textTittle"};
  Bound<Label> m_textInfo{this, "BgImage/m_textInfo"};
  Bound<Button> m_btnIgnore{this, "BgImage/Group/m_btnIgnore", &UILoadTip::OnClickIgnoreBtn};
  Bound<Button> m_btnUpdate{this, "BgImage/Group/m_btnUpdate", &UILoadTip::OnClickUpdateBtn};
};
