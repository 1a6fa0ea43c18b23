#pragma once
// Shows a text in the player's language on the Label or WorldText beside it: `LocalizedText key=Common:Great`.
#include "engine/Component.h"
#include "framework/Localization.h"

class LocalizedText : public Component {
 public:
  std::string key;  // none: the node's name
  RECORD(LocalizedText, key)
  std::string Missing() const override;
  void Enabled() override;
  void FieldChanged() override { Show(); }

 private:
  void Show();
  Subscription languageChange;
};
