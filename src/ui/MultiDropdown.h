#pragma once
// A button that opens a list of options, any number of which can be chosen.
#include "ui/Button.h"
#include "ui/Toggle.h"

class MultiDropdown : public CanvasPart {
 public:
  Ref<Button> toggleButton;  // its Label shows what is chosen
  Ref<Node> optionsPanel;    // shown while it is open
  Ref<Node> contentPanel;    // the options are made in it
  Ref<Toggle> itemPrefab;    // one option, with a Label inside; is copied for each
  std::vector<std::string> options;
  RECORD(MultiDropdown, toggleButton, optionsPanel, contentPanel, itemPrefab, options)

  const std::vector<std::string>& GetSelectedItems() const { return selectedItems; }  // in the order of the choice

  void Started() override;

 private:
  void OnToggleValueChanged(const std::string& option, bool isSelected);
  std::vector<std::string> selectedItems;
};
