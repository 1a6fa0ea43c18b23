#include "game/common/ShowRewards.h"

#include "framework/Windows.h"
#include "game/config/Item.h"

// A window that is still loading stores only one opening: further rewards of the same frame wait until it exists.
Task<> ShowRewardPanel(std::vector<ItemReward> rewards, std::string title, bool isCombine) {
  const WindowClass& window = Windows::Named("UICollectRewards");
  co_await Windows::Get(window);
  Windows::Open(window, WindowArguments::Of(std::move(rewards), isCombine, std::move(title)));
  if (!co_await Windows::Get(window)) Log::Error("ShowRewardPanel is Null");
}

std::vector<ItemReward> AsRewards(const std::vector<Config::RewardBean>& beans) {
  std::vector<ItemReward> rewards;
  for (const Config::RewardBean& bean : beans) rewards.push_back({bean.ItemId, bean.Count});
  return rewards;
}
