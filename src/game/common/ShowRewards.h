#pragma once
// The window that shows what the player was given. The giving is done before.
#include <string>
#include <vector>

#include "game/common/ItemReward.h"

// An empty title leaves the window's own. `isCombine` adds up what comes more than once.
void ShowRewardPanel(const std::vector<ItemReward>& rewards, const std::string& title, bool isCombine = false);
