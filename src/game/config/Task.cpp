#include "game/config/Task.h"

#include "game/config/TaskConditionType.h"

namespace Config {
RECORD_DEFINE(DailyTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards)
RECORD_DEFINE(WeeklyTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards)
RECORD_DEFINE(AchievementTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards, PreTaskId)
REFERENCE(AchievementTask, PreTaskId, TbAchievementTask)
RECORD_DEFINE(StageTask, TaskId, TaskName, TaskDesc, ConditionType, ConditionParam, Rewards)
RECORD_DEFINE(TaskProgressReward, Id, Progress, TaskType, Rewards)
}  // namespace Config

namespace Tables {
decltype(TbAchievementTask) TbAchievementTask{"task_tbachievementtask"};
decltype(TbDailyTask) TbDailyTask{"task_tbdailytask"};
decltype(TbStageTask) TbStageTask{"task_tbstagetask"};
decltype(TbTaskProgressReward) TbTaskProgressReward{"task_tbtaskprogressreward"};
decltype(TbWeeklyTask) TbWeeklyTask{"task_tbweeklytask"};
}  // namespace Tables
