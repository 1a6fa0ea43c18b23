#pragma once
// Tasks and the chests of their progress bars.
#include "game/config/Item.h"
#include "game/config/Table.h"

enum class TaskConditionType;

ENUM(TaskType, None = 0, Daily = 1, Weekly = 2, Achievement = 3, Season = 4)

namespace Config {
struct DailyTask {
  int TaskId = 0;
  std::string TaskName;
  ::TaskConditionType ConditionType{};
  int ConditionParam = 0;
  RewardBean Rewards;
  RECORD_DECLARE()
};

struct WeeklyTask {
  int TaskId = 0;
  std::string TaskName;
  ::TaskConditionType ConditionType{};
  int ConditionParam = 0;
  RewardBean Rewards;
  RECORD_DECLARE()
};

struct AchievementTask {
  int TaskId = 0;
  std::string TaskName;
  ::TaskConditionType ConditionType{};
  int ConditionParam = 0;
  RewardBean Rewards;
  std::optional<int> PreTaskId;  // shown when this one was taken
  const AchievementTask* PreTaskId_Ref = nullptr;
  RECORD_DECLARE()
};

struct StageTask {
  int TaskId = 0;
  std::string TaskName;
  Unread<std::string> TaskDesc;
  ::TaskConditionType ConditionType{};
  Unread<std::string> ConditionParam;
  std::vector<RewardBean> Rewards;  // in the chest of the star
  RECORD_DECLARE()
};

struct TaskProgressReward {
  int Id = 0;
  float Progress = 0;  // where it stands on the bar, 0 to 1
  ::TaskType TaskType{};
  std::vector<RewardBean> Rewards;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::AchievementTask::TaskId> TbAchievementTask;
extern MapTable<&Config::DailyTask::TaskId> TbDailyTask;
extern MapTable<&Config::StageTask::TaskId> TbStageTask;
extern MapTable<&Config::TaskProgressReward::Id> TbTaskProgressReward;
extern MapTable<&Config::WeeklyTask::TaskId> TbWeeklyTask;
}  // namespace Tables
