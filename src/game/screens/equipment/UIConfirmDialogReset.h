#pragma once
#include <functional>

// Asks before a piece of equipment goes back to its first level, and does it. `afterReset` runs when the dialog is
// gone.
void AskToReset(int itemId, std::function<void()> afterReset);
