// Tasks of the running periods.
#include <algorithm>

#include "game/common/DateUtils.h"
#include "game/config/Endless.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/ActivityRedDotManager.h"

namespace {
using Config::ActivityTask;
using Status = GameTaskStatusWithProgress;

TaskType TypeOf(bool isDailyTask) { return isDailyTask ? TaskType::Daily : TaskType::Season; }

std::vector<const ActivityTask*> TasksOf(const std::string& mode, bool isDailyTask) {
  std::vector<const ActivityTask*> tasks;
  for (const ActivityTask& row : Tables::TbActivityTask.DataList())
    if (row.Mode == mode && row.TaskType == TypeOf(isDailyTask)) tasks.push_back(&row);
  return tasks;
}

bool IsMaxValueTaskType(TaskConditionType type) {
  return type >= TaskConditionType::EndlessStageClear && type <= TaskConditionType::TowerStageClean;
}

// True when a task advanced.
bool Advance(ActivityRuntimeInfo& info, bool isDailyTask, TaskConditionType conditionType, int amount) {
  bool isAdvanced = false;
  for (const ActivityTask* row : TasksOf(info.mode, isDailyTask)) {
    Status* status = info.Tasks(isDailyTask).Find(row->TaskId);
    if (row->ConditionType != conditionType || !status || status->isFinished || status->isCollected) continue;
    status->Advance(amount, row->ConditionParam);
    isAdvanced = true;
  }
  return isAdvanced;
}
}  // namespace

// ---- Progress

// Progress belongs to the season in which it is counted, which may be due to begin.
void ActivityData::UpdateActivityTaskProgress(TaskConditionType conditionType, int progressToAdd) {
  BeginDuePeriods();
  bool isAdvanced = false;
  for (ActivityRuntimeInfo& info : CurActivityInfos) {
    if (!HasActivityOutput(info.mode, info.activityId)) continue;
    for (bool isDailyTask : {false, true}) isAdvanced |= Advance(info, isDailyTask, conditionType, progressToAdd);
  }
  if (isAdvanced) SaveData();
}

bool ActivityData::SetMaxProgress(const std::string& mode, TaskConditionType conditionType, int maxValue,
                                  bool isDailyTask) {
  if (!IsMaxValueTaskType(conditionType)) return false;
  BeginDuePeriods();
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  if (!info || !HasActivityOutput(mode, info->activityId)) return false;
  const int old = info->BestValues(isDailyTask).Get(conditionType);
  if (old >= maxValue) return false;
  info->BestValues(isDailyTask)[conditionType] = maxValue;
  Advance(*info, isDailyTask, conditionType, maxValue - old);
  SaveData();
  return true;
}

// ---- The lists of a period

bool ActivityData::RefreshActivityTasks(const std::string& mode, int activityId) {
  ActivityRuntimeInfo* info = Find(CurActivityInfos, mode, activityId);
  if (!info) {
    info = &CurActivityInfos.emplace_back();
    info->mode = mode;
    info->activityId = activityId;
  }
  info->taskStatus.clear();
  info->activityTaskProgress.clear();
  InitializeDailyTasksOnly(mode, activityId);
  return true;
}

// A task that an update adds may ask for a value that the player has reached before.
void ActivityData::InitializeDailyTasksOnly(const std::string& mode, int activityId) {
  ActivityRuntimeInfo* info = Find(CurActivityInfos, mode, activityId);
  if (!info) return;
  for (bool isDailyTask : {true, false})
    for (const ActivityTask* row : TasksOf(mode, isDailyTask)) {
      Status& status = info->Tasks(isDailyTask)[row->TaskId];
      status.taskId = row->TaskId;
      const int best = info->BestValues(isDailyTask).Get(row->ConditionType);
      status.Advance(std::max(0, best - status.CurrentProgress), row->ConditionParam);
    }
  SaveData();
}

void ActivityData::RefreshDailyTasksOnly() {
  std::string today = Util::DateUtils::GetFormattedDate();
  if (refreshDate == today) return;
  refreshDate = today;
  for (ActivityRuntimeInfo& info : CurActivityInfos) {
    if (!HasActivityOutput(info.mode, info.activityId)) continue;
    info.dailyTaskStatus.clear();
    info.dailyActivityTaskProgress.clear();
    info.dailyDropResCount = 0;
    InitializeDailyTasksOnly(info.mode, info.activityId);
  }
}
bool ActivityData::RecalculateDate() {
  RefreshDailyTasksOnly();
  return refreshDate == Util::DateUtils::GetFormattedDate();
}

// ---- Collecting

bool ActivityData::CollectActivityTaskRewards(const std::string& mode, const std::vector<int>& taskList,
                                              bool isDailyTask) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  if (!info) return false;
  for (int taskId : taskList)
    if (Status* status = info->Tasks(isDailyTask).Find(taskId); status && status->IsCollectable())
      status->isCollected = true;
  SaveData();
  ActivityRedDotManager::RefreshRedDotState(mode);
  return true;
}

bool ActivityData::CollectActivityTaskReward(const std::string& mode, TaskConditionType conditionType,
                                             bool isDailyTask) {
  for (const ActivityTask* row : TasksOf(mode, isDailyTask)) {
    const Status* status = GetActivityTaskStatus(mode, row->TaskId, isDailyTask);
    if (row->ConditionType == conditionType && status && status->IsCollectable())
      return CollectActivityTaskRewards(mode, {row->TaskId}, isDailyTask);
  }
  return false;
}

// ---- Questions

std::vector<Status> ActivityData::GetAllActivityTasks(const std::string& mode, bool isDailyTask) {
  std::vector<Status> all;
  if (ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode))
    for (auto& [taskId, status] : info->Tasks(isDailyTask)) all.push_back(status);
  return all;
}
const Status* ActivityData::GetActivityTaskStatus(const std::string& mode, int taskId, bool isDailyTask) {
  ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info ? info->Tasks(isDailyTask).Find(taskId) : nullptr;
}
const ActivityTask* ActivityData::GetActivityTaskConfig(const std::string& mode, bool isDailyTask, int taskId) {
  return Tables::TbActivityTask.Get(mode, TypeOf(isDailyTask), taskId);
}
std::vector<int> ActivityData::GetAllCanCollectActivityTaskList(const std::string& mode, bool isDailyTask) {
  std::vector<int> ids;
  if (ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode))
    for (auto& [taskId, status] : info->Tasks(isDailyTask))
      if (status.IsCollectable() && GetActivityTaskConfig(mode, isDailyTask, taskId)) ids.push_back(taskId);
  return ids;
}

std::vector<int> ActivityData::GetDisplayActivityTaskList(const std::string& mode, bool isDailyTask) {
  if (!GetCurrentRuntimeInfo(mode)) return {};
  std::vector<std::pair<int64_t, int>> order;  // sort key, task id
  for (const ActivityTask* row : TasksOf(mode, isDailyTask)) {
    const Status* status = GetActivityTaskStatus(mode, row->TaskId, isDailyTask);
    order.emplace_back((status ? *status : Status()).CalculateTaskSortOrder(row->ConditionParam), row->TaskId);
  }
  std::ranges::sort(order);
  std::vector<int> ids;
  for (auto& [key, taskId] : order) ids.push_back(taskId);
  return ids;
}
