#pragma once
#include <functional>

// Asks before it resets a piece of equipment to its first level. `afterReset` runs after a reset.
void AskToReset(int itemId, std::function<void()> afterReset);
