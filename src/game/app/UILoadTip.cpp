#include "game/app/UILoadTip.h"

#include "framework/Localization.h"
#include "framework/Windows.h"

void UILoadTip::ShowMessageBox(const std::string& text, MessageShowType type, StyleEnum style, Action confirm,
                               Action cancel) {
  Windows::Open<UILoadTip>(Localization::GetString(text), std::move(confirm), std::move(cancel), type, style);
}

void UILoadTip::OnRefresh() {
  if (auto* buttons = GetNode().Get<LoadStyle>()) buttons->SetStyle(Argument(4, StyleEnum::Style_Default));
  m_textInfo->SetText(Argument<std::string>(0, ""));
  OnOk = Argument<Action>(1, {});
  OnCancel = Argument<Action>(2, {});
  auto type = Argument(3, MessageShowType::None);
  m_btnUpdate->GetNode().SetActive(type >= MessageShowType::OneButton);
  m_btnIgnore->GetNode().SetActive(type >= MessageShowType::TwoButton);
  m_btnPackage->GetNode().SetActive(type == MessageShowType::ThreeButton);
}

void UILoadTip::Answer(Action action) {
  if (!action) return m_textInfo->SetText(Localization::GetString("<color=#BA3026>该按钮不应该存在</color>"));
  Close();
  action();
}
REGISTER(Window, UILoadTip);
