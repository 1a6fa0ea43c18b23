// The modal dialog. Opening it again replaces its texts and actions, also while it closes; an action runs once.
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"

namespace {
class UIConfirmDialog : public Window {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 0.3f, .blocksInput = true};

  // Arguments: title, content, OK action, cancel action, OK text, cancel text, whether there is a cancel button, and
  // whether there are no buttons at all.
  void OnRefresh() override {
    SetText(*m_tmpTitle, 0, "UIConfirmDialog:TitleDefault");
    SetText(*m_tmpContent, 1, "UIConfirmDialog:ContentDefault");
    okAction = Argument<Action>(2, {});
    cancelAction = Argument<Action>(3, {});
    SetText(*m_tmpOk, 4, "UIConfirmDialog:OkDefault");
    SetText(*m_tmpCancel, 5, "UIConfirmDialog:CancelDefault");
    const bool hasButtons = !Argument(7, false), isQuestion = Argument(6, false);
    m_btnOk->GetNode().SetActive(hasButtons);
    m_btnCancel->GetNode().SetActive(hasButtons && isQuestion);
    // Escape says no, or that a message was read. It does not choose between two actions.
    const bool isChoice = cancelAction && !Argument<std::string>(5, "").empty();
    m_btnCancel->key = isChoice ? "" : "Escape";
    m_btnOk->key = isQuestion || okAction ? "Enter" : "Enter Escape";
    FitHeight();
    Animator::PlayOn(Find("center"), "Show");
  }

 private:
  static constexpr float LeastHeight = 530, Frame = 330;  // Frame: title, buttons and the space around the text

  using Action = std::function<void()>;

  void SetText(Label& label, size_t argument, const char* fallback) {
    std::string key = Argument<std::string>(argument, "");
    label.SetText(Localization::GetString(key.empty() ? fallback : key));
  }
  void FitHeight() {
    RectTransform& center = *Find<RectTransform>("center");
    float width = center.SizeDelta().x;
    float text = m_tmpContent->SizeWithin({width - 112, 0}).y;
    center.SetSize({width, std::max(LeastHeight, text + Frame)});
  }
  void OnClickOkBtn() { Answer(okAction); }
  void OnClickCancelBtn() { Answer(cancelAction); }
  void Answer(Action& chosen) {
    Action action = std::exchange(chosen, {});
    okAction = cancelAction = {};
    Windows::Hide<UIConfirmDialog>();  // first: the action may ask the next question
    if (action) action();
  }

  Action okAction, cancelAction;
  Bound<Label> m_tmpTitle{this, "center/bg/titleBg/m_tmpTitle"};
  Bound<Label> m_tmpContent{this, "center/bg/m_tmpContent"};
  Bound<Button> m_btnCancel{this, "center/m_btnCancel", &UIConfirmDialog::OnClickCancelBtn};
  Bound<Label> m_tmpCancel{this, "center/m_btnCancel/m_tmpCancel"};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UIConfirmDialog::OnClickOkBtn};
  Bound<Label> m_tmpOk{this, "center/m_btnOk/m_tmpOk"};
};
REGISTER(Window, UIConfirmDialog);
}  // namespace
