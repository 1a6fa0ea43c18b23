#pragma once
// The window that shows what the player was given. It grants nothing itself.
#include <string>
#include <vector>

#include "game/common/ItemReward.h"

namespace Config {
struct RewardBean;
}

// An empty title leaves the window's own. `isCombine` adds up what comes more than once.
void ShowRewardPanel(const std::vector<ItemReward>& rewards, const std::string& title, bool isCombine = false);

// Converts rewards of the tables, for a preview or for BagData::GetRewards. Unlike RewardBeans, these are also granted
// in the last days of a season, when its resources can still be spent.
std::vector<ItemReward> AsRewards(const std::vector<Config::RewardBean>& beans);
