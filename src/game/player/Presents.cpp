#include "game/player/Presents.h"

#include <functional>

#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/BattlePassData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/OpeningGiftData.h"
#include "game/player/TaskData.h"

namespace {
using Rewards = std::vector<Config::RewardBean>;

void Add(Rewards& due, const Config::RewardBean& reward) { due.push_back(reward); }
void Add(Rewards& due, const Rewards& rewards) { due.insert(due.end(), rewards.begin(), rewards.end()); }

// Takes these tasks or chests, and notes what their rows give.
void Collect(Rewards& due, auto& table, const std::vector<int>& ids, auto take) {
  std::invoke(take, Tasks(), ids);
  for (const int id : ids) Add(due, table.Get(id).Rewards);
}

void CollectTasks(Rewards& due) {
  using namespace Tables;
  TaskData& tasks = Tasks();
  tasks.RecalculateDate();  // what is left of another day or week is gone
  tasks.RecalculateWeekDate();
  Collect(due, TbDailyTask, tasks.GetAllCanCollectDailyTaskList(), &TaskData::CollectDailyTaskRewards);
  Collect(due, TbWeeklyTask, tasks.GetAllCanCollectWeeklyTaskList(), &TaskData::CollectWeeklyTaskRewards);
  Collect(due, TbTaskProgressReward, tasks.GetCollectableDailyChestList(), &TaskData::CollectDailyProgressChests);
  Collect(due, TbTaskProgressReward, tasks.GetCollectableWeeklyChestList(), &TaskData::CollectWeeklyProgressChests);
  for (const int id : tasks.GetDisplayAchievementList())
    if (tasks.achievementTaskStatus.Get(id).isFinished) {
      tasks.CollectAchievementTask(id);
      Add(due, TbAchievementTask.Get(id).Rewards);
    }
}

void CollectWelcomeGifts(Rewards& due) {
  OpeningGiftData& gifts = OpeningGifts();
  for (const auto& [package, since] : gifts.PurchasedPackages)
    for (const int day : gifts.GetClaimableDays(package))
      if (gifts.ClaimDayReward(package, day)) Add(due, OpeningGiftData::GetDayRewards(package, day));
}

Rewards Collect() {
  Rewards due;
  if (Unlocks().IsUseUnlock("taskSystem")) CollectTasks(due);
  if (Unlocks().IsUseUnlock("battlePassSystem")) Add(due, BattlePass().CollectAllAvailableRewards());
  if (Unlocks().IsUseUnlock("vipSystem")) Add(due, MonthlyCards().CollectDailyRewards("Vip"));
  if (Unlocks().IsUseUnlock("giftSystem")) Add(due, MonthlyCards().CollectDailyRewards("Gift"));
  CollectWelcomeGifts(due);
  return due;
}
}  // namespace

std::vector<ItemReward> TakePresents() {
  std::vector<ItemReward> taken;
  for (Rewards due = Collect(); !due.empty(); due = Collect()) {
    const std::vector<ItemReward> given = Bag().GetRewards(due);
    taken.insert(taken.end(), given.begin(), given.end());
  }
  return taken;
}
