#include "framework/TextLanguageAdapter.h"

#include "ui/Label.h"
#include "ui/WorldText.h"

std::string TextLanguageAdapter::Missing() const {
  const std::string& shown = key.empty() ? GetNode().name : key;
  return Localization::Find(shown) ? "" : "text '" + shown + "'";
}
void TextLanguageAdapter::Enabled() {
  if (key.empty()) key = GetNode().name;
  languageChange = SystemLanguageChange.Add([this](Language) { SetText(); });
  SetText();
}
void TextLanguageAdapter::SetText() {
  if (auto* label = GetNode().Get<Label>()) label->SetText(Localization::GetString(key));
  if (auto* words = GetNode().Get<WorldText>()) words->text = Localization::GetString(key);
}
REGISTER(Component, TextLanguageAdapter);
