#include "framework/LocalizedText.h"

#include "ui/Label.h"
#include "ui/WorldText.h"

std::string LocalizedText::Missing() const {
  const std::string& shown = key.empty() ? GetNode().name : key;
  return Localization::Find(shown) ? "" : "text '" + shown + "'";
}
void LocalizedText::Enabled() {
  if (key.empty()) key = GetNode().name;
  languageChange = SystemLanguageChange.Add([this](Language) { Show(); });
  Show();
}
void LocalizedText::Show() {
  if (auto* label = GetNode().Get<Label>()) label->SetText(Localization::GetString(key));
  if (auto* words = GetNode().Get<WorldText>()) words->text = Localization::GetString(key);
}
REGISTER(Component, LocalizedText);
