#include "game/player/Presents.h"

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
template <class Table>
void AddRows(Rewards& due, Table& table, const std::vector<int>& ids) {
  for (const int id : ids) Add(due, table.Get(id).Rewards);
}

void CollectTasks(Rewards& due) {
  TaskData& tasks = Tasks();
  tasks.RecalculateDate();  // what is left of another day or week is gone
  tasks.RecalculateWeekDate();
  std::vector<int> ids = tasks.GetAllCanCollectDailyTaskList();
  tasks.CollectDailyTaskRewards(ids);
  AddRows(due, Tables::TbDailyTask, ids);
  ids = tasks.GetAllCanCollectWeeklyTaskList();
  tasks.CollectWeeklyTaskRewards(ids);
  AddRows(due, Tables::TbWeeklyTask, ids);
  ids = tasks.GetCollectableDailyChestList();
  tasks.CollectDailyProgressChests(ids);
  AddRows(due, Tables::TbTaskProgressReward, ids);
  ids = tasks.GetCollectableWeeklyChestList();
  tasks.CollectWeeklyProgressChests(ids);
  AddRows(due, Tables::TbTaskProgressReward, ids);
  ids = tasks.GetDisplayAchievementList();
  std::erase_if(ids, [&](int id) { return !tasks.achievementTaskStatus.Get(id).isFinished; });
  for (const int id : ids) tasks.CollectAchievementTask(id);
  AddRows(due, Tables::TbAchievementTask, ids);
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
