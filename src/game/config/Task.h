#pragma once
// Tasks and the chests of their progress bars.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct DailyTask {
  int TaskId = 0;                       // task id
  std::string TaskName;                 // localisation key of the task text (task panel)
  ::TaskConditionType ConditionType{};  // what the task counts
  int ConditionParam = 0;               // target count
  RewardBean Rewards;                   // reward granted when the finished task is collected
  RECORD_HERE()
};

struct WeeklyTask {
  int TaskId = 0;                       // task id
  std::string TaskName;                 // localisation key of the task text
  ::TaskConditionType ConditionType{};  // what the task counts
  int ConditionParam = 0;               // how many are needed
  RewardBean Rewards;                   // reward granted when the finished task is collected
  RECORD_HERE()
};

struct AchievementTask {
  int TaskId = 0;                       // task id
  std::string TaskName;                 // localisation key of the task text
  ::TaskConditionType ConditionType{};  // the counter that it watches
  int ConditionParam = 0;               // the achievement is finished once that counter reaches this value
  RewardBean Rewards;                   // reward granted when the finished achievement is collected
  std::optional<int> PreTaskId;         // predecessor achievement
  const AchievementTask* PreTaskId_Ref = nullptr;
  RECORD_HERE()
};

struct StageTask {
  int TaskId = 0;        // task id
  std::string TaskName;  // localisation key of the star task's text (stage choice and battle views)
  std::string TaskDesc;
  ::TaskConditionType ConditionType{};  // the star condition
  std::string ConditionParam;
  std::vector<RewardBean>
      Rewards;  // rewards of the stage's star chest for this task, granted or shown by the stage choice
  RECORD_HERE()
};

struct TaskProgressReward {
  int Id = 0;                       // chest id
  float Progress = 0;               // position of the chest on its bar as a fraction of the full bar
  ::TaskType TaskType{};            // daily chests belong to the daily bar, Weekly chests to the weekly bar
  std::vector<RewardBean> Rewards;  // rewards granted when the chest is collected
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::AchievementTask::TaskId> TbAchievementTask;
extern MapTable<&Config::DailyTask::TaskId> TbDailyTask;
extern MapTable<&Config::StageTask::TaskId> TbStageTask;
extern MapTable<&Config::TaskProgressReward::Id> TbTaskProgressReward;
extern MapTable<&Config::WeeklyTask::TaskId> TbWeeklyTask;
}  // namespace Tables
