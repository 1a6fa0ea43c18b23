#pragma once
#include <functional>
#include <string>

// Asks before it resets a piece of equipment to its first level. `afterReset` runs after a reset, when the dialog is
// hidden. Title and content are keys of the texts.
void AskToReset(int itemId, std::function<void()> afterReset, const std::string& title = "UIEquipPackPanel:ResetTitle",
                const std::string& content = "UIEquipPackPanel:ResetDesc");
