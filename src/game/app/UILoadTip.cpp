// The launcher's message box. It lies on a layer of its own: the loading window comes to the top of its layer with each
// new text, and would hide it.
#include "framework/Localization.h"
#include "framework/Window.h"
#include "game/app/UILoadMgr.h"

namespace {
class UILoadTip : public Window {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top};

  void OnRefresh() override {  // arguments: text, confirm action, cancel action, MessageShowType
    m_textInfo->SetText(Argument<std::string>(0, ""));
    OnOk = Argument<Action>(1, {});
    OnCancel = Argument<Action>(2, {});
    auto type = Argument(3, MessageShowType::None);
    m_btnUpdate->GetNode().SetActive(type >= MessageShowType::OneButton);
    m_btnIgnore->GetNode().SetActive(type >= MessageShowType::TwoButton);
    m_btnPackage->GetNode().SetActive(type == MessageShowType::ThreeButton);
  }

 private:
  using Action = std::function<void()>;

  void OnClickPackageBtn() { Answer(OnOk); }
  void OnClickUpdateBtn() { Answer(OnOk); }
  void OnClickIgnoreBtn() { Answer(OnCancel); }
  void Answer(Action action) {
    if (!action) return m_textInfo->SetText(Localization::GetString("<color=#BA3026>该按钮不应该存在</color>"));
    Close();
    action();
  }

  Action OnOk, OnCancel;
  Bound<Button> m_btnPackage{this, "BgImage/m_btnPackage", &UILoadTip::OnClickPackageBtn};
  Bound<Label> m_textTittle{this, "BgImage/m_textTittle"};
  Bound<Label> m_textInfo{this, "BgImage/m_textInfo"};
  Bound<Button> m_btnIgnore{this, "BgImage/Group/m_btnIgnore", &UILoadTip::OnClickIgnoreBtn};
  Bound<Button> m_btnUpdate{this, "BgImage/Group/m_btnUpdate", &UILoadTip::OnClickUpdateBtn};
};
REGISTER(Window, UILoadTip);
}  // namespace
