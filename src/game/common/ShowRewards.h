#pragma once
// The window that shows what the player was given. It grants nothing itself.
#include <string>
#include <vector>

#include "base/Task.h"
#include "game/common/ItemReward.h"

namespace Config {
struct RewardBean;
}

// Ends once the window exists. An empty title leaves its own. `isCombine` adds up what comes more than once.
Task<> ShowRewardPanel(std::vector<ItemReward> rewards, std::string title, bool isCombine = false);

// Converts rewards of the tables, for a preview or for BagData::GetRewards. Unlike RewardBeans, these are also granted
// in the last days of a season, when its resources can still be spent.
std::vector<ItemReward> AsRewards(const std::vector<Config::RewardBean>& beans);
