#pragma once
// Daily and weekly tasks with their chests, and achievements. The progress counters (GameProgressData) feed all of
// them. Collecting marks a task as taken; the caller grants its reward.
//
// The tasks of a new day or week replace the old ones before progress is counted or the lists are shown: a battle that
// was paused over midnight and is then given up counts for the new day.
#include <optional>

#include "game/player/TaskStatus.h"
#include "game/save/GameDataBase.h"

enum class TaskConditionType;

namespace Config {
struct AchievementTask;
}

class TaskData : public GameDataBase {
 public:
  std::optional<std::string> refreshDate;                                     // yyyy-MM-dd of the last daily reset
  OrderedMap<TaskConditionType, GameTaskStatusWithProgress> dailyTaskStatus;  // one task for each condition
  std::vector<int> dailyTaskCollectChest;                                     // chests taken since the daily reset
  int64_t currentWeekId = 0;                                                  // whole weeks since 29 December 1969
  OrderedMap<int, GameTaskStatusWithProgress> weeklyTaskStatus;               // by task id
  std::vector<int> weeklyTaskCollectChest;
  OrderedMap<int, GameTaskStatus> achievementTaskStatus;  // by task id; only those that were reached

  void InitTaskData();
  bool RecalculateDate();      // true when a new day began
  bool RecalculateWeekDate();  // true when a new week began

  // ---- Progress
  void UpdateDailyTaskProgress(TaskConditionType conditionType, int progressToAdd);
  void UpdateWeeklyTaskProgress(TaskConditionType conditionType, int progressToAdd);
  void CalculateAchievement();
  void CalculateAchievementByTaskCondition(TaskConditionType conditionType);

  // ---- Collecting
  std::vector<int> GetAllCanCollectDailyTaskList() const;
  std::vector<int> GetAllCanCollectWeeklyTaskList() const;
  bool CollectDailyTaskRewards(const std::vector<int>& taskIds);
  bool CollectWeeklyTaskRewards(const std::vector<int>& taskIds);
  bool CollectDailyTaskReward(TaskConditionType conditionType);
  bool CollectWeeklyTaskReward(int weeklyTaskId);
  void CollectAchievementTask(int taskId);

  std::vector<int> GetCollectableDailyChestList() const;
  std::vector<int> GetCollectableWeeklyChestList() const;
  void CollectDailyProgressChests(const std::vector<int>& ids);
  void CollectWeeklyProgressChests(const std::vector<int>& ids);
  void CollectDailyProgressChest(int id) { CollectDailyProgressChests({id}); }
  void CollectWeeklyProgressChest(int id) { CollectWeeklyProgressChests({id}); }

  bool CanCollectDaily() const;
  bool CanCollectWeekly() const;
  bool CanCollectAchievement() const;
  bool CanCollectAny() const { return CanCollectDaily() || CanCollectWeekly() || CanCollectAchievement(); }

  // ---- Lists as the task window shows them: claimable ones first, claimed ones last; no claimed achievements
  std::vector<int> GetDisplayDailyTaskList();
  std::vector<int> GetDisplayWeeklyTaskList();
  std::vector<int> GetDisplayAchievementList() const;
  const GameTaskStatusWithProgress* GetWeeklyTaskStatus(int weeklyTaskId);
  std::vector<GameTaskStatusWithProgress> GetAllWeeklyTasks();

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  void ListDailyTasks();
  void ListWeeklyTasks();
  bool Reach(const Config::AchievementTask& row);
};

TaskData& Tasks();  // of the current profile
