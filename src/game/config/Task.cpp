#include "game/config/Task.h"

namespace Config {
RECORD_THERE(DailyTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards)
RECORD_THERE(WeeklyTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards)
RECORD_THERE(AchievementTask, TaskId, TaskName, ConditionType, ConditionParam, Rewards, PreTaskId)
REFERENCE(AchievementTask, PreTaskId, TbAchievementTask)
RECORD_THERE(StageTask, TaskId, TaskName, TaskDesc, ConditionType, ConditionParam, Rewards)
RECORD_THERE(TaskProgressReward, Id, Progress, TaskType, Rewards)
}  // namespace Config

namespace Tables {
decltype(TbAchievementTask) TbAchievementTask{"task_tbachievementtask"};
decltype(TbDailyTask) TbDailyTask{"task_tbdailytask"};
decltype(TbStageTask) TbStageTask{"task_tbstagetask"};
decltype(TbTaskProgressReward) TbTaskProgressReward{"task_tbtaskprogressreward"};
decltype(TbWeeklyTask) TbWeeklyTask{"task_tbweeklytask"};
}  // namespace Tables
