#include "game/common/ShowRewards.h"

#include "framework/Windows.h"
#include "game/config/Item.h"

namespace {
// A window that is still loading stores only one opening: further rewards of the same frame wait until it exists.
Task<> Show(std::vector<ItemReward> rewards, bool isCombine, std::string title) {
  const WindowClass& window = Windows::Named("UICollectRewards");
  co_await Windows::Get(window);
  Windows::Open(window, WindowArguments::Of(std::move(rewards), isCombine, std::move(title)));
}
}  // namespace

void ShowRewardPanel(const std::vector<ItemReward>& rewards, const std::string& title, bool isCombine) {
  Show(rewards, isCombine, title);
}

std::vector<ItemReward> AsRewards(const std::vector<Config::RewardBean>& beans) {
  std::vector<ItemReward> rewards;
  for (const Config::RewardBean& bean : beans) rewards.push_back({bean.ItemId, bean.Count});
  return rewards;
}
