#include "ui/MultiDropdown.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "ui/Label.h"

REGISTER(Component, MultiDropdown);

void MultiDropdown::Started() {
  for (const std::string& option : options) {
    Node* item = itemPrefab->GetNode().Copy(contentPanel.Get());
    item->SetActive(true);
    if (auto* label = item->GetInChildren<Label>()) label->SetText(option);
    item->Get<Toggle>()->onChange.Add(this, [this, option](bool isOn) { OnToggleValueChanged(option, isOn); });
  }
  toggleButton->onClick.Add(this, [this] { optionsPanel->SetActive(!optionsPanel->IsActive()); });
}

void MultiDropdown::OnToggleValueChanged(const std::string& option, bool isSelected) {
  if (isSelected)
    selectedItems.push_back(option);
  else if (auto found = std::ranges::find(selectedItems, option); found != selectedItems.end())
    selectedItems.erase(found);
  auto* caption = toggleButton->GetNode().GetInChildren<Label>();
  if (caption)
    caption->SetText(selectedItems.empty() ? "Select Options" : fmt::format("{}", fmt::join(selectedItems, ", ")));
}
