#pragma once
#include <functional>

// Asks before it resets a piece of equipment to its first level. `afterReset` runs after a reset, when the dialog is
// hidden.
void AskToReset(int itemId, std::function<void()> afterReset);
