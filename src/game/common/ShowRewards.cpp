#include "game/common/ShowRewards.h"

#include "framework/Windows.h"

void ShowRewardPanel(const std::vector<ItemReward>& rewards, const std::string& title, bool isCombine) {
  Windows::Show("UICollectRewards", rewards, isCombine, title);
}
