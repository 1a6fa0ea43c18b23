#pragma once
// Shows a text in the player's language on the Label or WorldText beside it: `TextLanguageAdapter key=Common:Great`.
#include "engine/Component.h"
#include "framework/Localization.h"

class TextLanguageAdapter : public Component {
 public:
  std::string key;  // none: the node's name
  RECORD(TextLanguageAdapter, key)
  std::string Missing() const override;
  void Enabled() override;
  void FieldChanged() override { SetText(); }

 private:
  void SetText();
  Subscription languageChange;
};
