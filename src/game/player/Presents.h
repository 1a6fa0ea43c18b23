#pragma once
// What waits for the player behind the buttons of the island and leaves nothing to choose: rewards of tasks with their
// chests, of the season, of the monthly cards and of the welcome gifts. Features that are still closed keep theirs.
#include <vector>

#include "game/common/ItemReward.h"

// Gives all of it at once, with what it brings in turn: tasks fill the chests, chests raise the season. Each reward is
// marked as taken in the frame that gives it, so both are saved together. Returns what was given.
std::vector<ItemReward> TakePresents();
