#pragma once
// The steps shared by all draws and exchanges of the wishing window: check, pay and give in one step, show the result.
// Free functions with copies: the player gets the items even if the window closes meanwhile.
#include <vector>

#include "base/Task.h"
#include "game/player/GachaSystemData.h"

// Refreshes all pools a moment after the result covers the window, so that the numbers do not visibly jump.
Task<> Draw(DrawOrder order);

// Saves price and items in one file: a killed game keeps both or neither. Blocks until it is written or cannot be, so
// that the player sees nothing that could still be lost. A task that awaited the disk would take a different number of
// frames each time, and scripts would no longer end in the same state.
void SaveAtOnce();

// Saves the profile, and shows items of the bag, by running id, that were just got for foil or for draws.
Task<> ShowExchanged(std::vector<int> itemIds);
