#include "game/player/TaskData.h"

#include <set>

#include "base/Contains.h"
#include "game/common/DateUtils.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/IsKnown.h"
#include "game/player/ResData.h"

namespace {
using Status = GameTaskStatusWithProgress;

// Daily tasks are known by what they count, weekly ones by their id.
auto* StatusOf(auto& data, const Config::DailyTask& row) { return data.dailyTaskStatus.Find(row.ConditionType); }
auto* StatusOf(auto& data, const Config::WeeklyTask& row) { return data.weeklyTaskStatus.Find(row.TaskId); }

bool Collect(GameTaskStatus* status) {
  if (!status || !status->IsCollectable()) return false;
  return status->isCollected = true;
}

void List(const auto& row, Status& status) {
  status.taskId = row.TaskId;
  status.Advance(0, row.ConditionParam);
}

template <class Row>
std::vector<int> CollectableTasks(const TaskData& data, const std::vector<Row>& rows) {
  std::vector<int> ids;
  for (const Row& row : rows)
    if (const Status* status = StatusOf(data, row); status && status->IsCollectable()) ids.push_back(row.TaskId);
  return ids;
}

template <class Row>
void CollectTasks(TaskData& data, const std::vector<Row>& rows, const std::vector<int>& ids) {
  for (const Row& row : rows)
    if (Status* status = StatusOf(data, row); status && Contains(ids, status->taskId)) Collect(status);
  data.SaveData();
}

using Places = std::vector<std::pair<int64_t, int>>;  // place in the list, task id
std::vector<int> Sorted(Places places) {
  std::ranges::sort(places);
  std::vector<int> ids;
  for (const auto& place : places) ids.push_back(place.second);
  return ids;
}

template <class Row>
std::vector<int> InDisplayOrder(const TaskData& data, const std::vector<Row>& rows) {
  Places places;
  for (const Row& row : rows) {
    const Status* status = StatusOf(data, row);
    places.emplace_back((status ? *status : Status()).CalculateTaskSortOrder(row.ConditionParam), row.TaskId);
  }
  return Sorted(std::move(places));
}

bool CanRead(TableBase& table) try {
  table.Load();
  return true;
} catch (const std::exception& e) {
  Log::Error("{}", e.what());
  return false;
}

std::vector<int> CollectableChests(TaskType type, ResType exp, int fullExp, const std::vector<int>& taken) {
  float progress = static_cast<float>(Resources().GetRes(exp)) / static_cast<float>(fullExp);
  std::vector<int> ids;
  for (const auto& chest : Tables::TbTaskProgressReward.DataList())
    if (chest.TaskType == type && progress >= chest.Progress && !Contains(taken, chest.Id)) ids.push_back(chest.Id);
  return ids;
}
}  // namespace

// ---- A new day, a new week

void TaskData::InitTaskData() {
  if (!RecalculateDate()) ListDailyTasks();  // an update may have brought others since
  if (!RecalculateWeekDate()) ListWeeklyTasks();
  CalculateAchievement();
  for (const auto& entry : dailyTaskStatus) IsKnown(Tables::TbDailyTask, entry.second.taskId);
  for (const auto& entry : weeklyTaskStatus) IsKnown(Tables::TbWeeklyTask, entry.first);
  for (const auto& entry : achievementTaskStatus) IsKnown(Tables::TbAchievementTask, entry.first);
}

bool TaskData::RecalculateDate() {
  std::string today = Util::DateUtils::GetFormattedDate();
  if (refreshDate == today) return false;
  refreshDate = today;
  dailyTaskStatus.clear();
  dailyTaskCollectChest.clear();
  ListDailyTasks();
  Resources().ClearRes(ResType::ExpDaily);
  return true;
}

bool TaskData::RecalculateWeekDate() {
  int64_t week = Util::DateUtils::GetContinuousWeekFromEpoch();
  if (currentWeekId == week) return false;
  currentWeekId = week;
  weeklyTaskStatus.clear();
  weeklyTaskCollectChest.clear();
  ListWeeklyTasks();
  Resources().ClearRes(ResType::ExpWeekly);
  SaveData();
  return true;
}

void TaskData::ListDailyTasks() {
  std::set<TaskConditionType> listed;
  for (const auto& row : Tables::TbDailyTask.DataList())
    if (listed.insert(row.ConditionType).second)
      List(row, dailyTaskStatus[row.ConditionType]);
    else
      Log::Error("Daily task {} is ignored: another one has the same ConditionType", row.TaskId);
}
void TaskData::ListWeeklyTasks() {
  for (const auto& row : Tables::TbWeeklyTask.DataList()) List(row, weeklyTaskStatus[row.TaskId]);
}

// ---- Progress

void TaskData::UpdateDailyTaskProgress(TaskConditionType conditionType, int progressToAdd) {
  RecalculateDate();
  Status* status = dailyTaskStatus.Find(conditionType);
  if (!status) return;
  const auto* row = Tables::TbDailyTask.GetOrDefault(status->taskId);
  if (!row) Log::Error("Daily task {} for {} is not in TbDailyTask", status->taskId, EnumName(conditionType));
  status->Advance(progressToAdd, row ? row->ConditionParam : std::numeric_limits<int>::max());
  SaveData();
}

void TaskData::UpdateWeeklyTaskProgress(TaskConditionType conditionType, int progressToAdd) {
  RecalculateWeekDate();
  bool hasAdvanced = false;
  for (const auto& row : Tables::TbWeeklyTask.DataList()) {
    if (row.ConditionType != conditionType) continue;
    Status* status = StatusOf(*this, row);
    if (!status || status->isFinished || status->isCollected) continue;
    status->Advance(progressToAdd, row.ConditionParam);
    hasAdvanced = true;
  }
  if (hasAdvanced) SaveData();
}

// True when the achievement is reached for the first time.
bool TaskData::Reach(const Config::AchievementTask& row) {
  GameTaskStatus status = achievementTaskStatus.Get(row.TaskId);
  if (status.isFinished || Progress().GetData(row.ConditionType) < row.ConditionParam) return false;
  achievementTaskStatus[row.TaskId] = {.taskId = row.TaskId, .isFinished = true};
  return true;
}

void TaskData::CalculateAchievement() {
  for (const auto& row : Tables::TbAchievementTask.DataList()) Reach(row);
  SaveData();
}
void TaskData::CalculateAchievementByTaskCondition(TaskConditionType conditionType) {
  for (const auto& row : Tables::TbAchievementTask.DataList())
    if (row.ConditionType == conditionType && Reach(row)) SaveData();
}

// ---- Collecting

std::vector<int> TaskData::GetAllCanCollectDailyTaskList() const {
  return CollectableTasks(*this, Tables::TbDailyTask.DataList());
}
std::vector<int> TaskData::GetAllCanCollectWeeklyTaskList() const {
  return CollectableTasks(*this, Tables::TbWeeklyTask.DataList());
}

bool TaskData::CollectDailyTaskRewards(const std::vector<int>& taskIds) {
  CollectTasks(*this, Tables::TbDailyTask.DataList(), taskIds);
  return true;
}
bool TaskData::CollectWeeklyTaskRewards(const std::vector<int>& taskIds) {
  CollectTasks(*this, Tables::TbWeeklyTask.DataList(), taskIds);
  return true;
}

bool TaskData::CollectDailyTaskReward(TaskConditionType conditionType) {
  RecalculateDate();
  if (!Collect(dailyTaskStatus.Find(conditionType))) return false;
  SaveData();
  return true;
}
bool TaskData::CollectWeeklyTaskReward(int weeklyTaskId) {
  RecalculateWeekDate();
  if (!Collect(weeklyTaskStatus.Find(weeklyTaskId))) return false;
  SaveData();
  return true;
}
void TaskData::CollectAchievementTask(int taskId) {
  if (Collect(achievementTaskStatus.Find(taskId))) SaveData();
}

std::vector<int> TaskData::GetCollectableDailyChestList() const {
  return CollectableChests(TaskType::Daily, ResType::ExpDaily, Tables::TbGameConfig->DailyMaxExp,
                           dailyTaskCollectChest);
}
std::vector<int> TaskData::GetCollectableWeeklyChestList() const {
  return CollectableChests(TaskType::Weekly, ResType::ExpWeekly, Tables::TbGameConfig->WeeklyMaxExp,
                           weeklyTaskCollectChest);
}
void TaskData::CollectDailyProgressChests(const std::vector<int>& ids) {
  dailyTaskCollectChest.insert(dailyTaskCollectChest.end(), ids.begin(), ids.end());
  SaveData();
}
void TaskData::CollectWeeklyProgressChests(const std::vector<int>& ids) {
  weeklyTaskCollectChest.insert(weeklyTaskCollectChest.end(), ids.begin(), ids.end());
  SaveData();
}

bool TaskData::CanCollectDaily() const {
  return !GetAllCanCollectDailyTaskList().empty() || !GetCollectableDailyChestList().empty();
}
bool TaskData::CanCollectWeekly() const {
  return !GetAllCanCollectWeeklyTaskList().empty() || !GetCollectableWeeklyChestList().empty();
}
bool TaskData::CanCollectAchievement() const {
  return std::ranges::any_of(GetDisplayAchievementList(),
                             [this](int taskId) { return achievementTaskStatus.Get(taskId).IsCollectable(); });
}

// ---- Display

std::vector<int> TaskData::GetDisplayDailyTaskList() {
  if (!CanRead(Tables::TbDailyTask)) {
    Log::Error("ConfigSystem or TbDailyTask not initialized. Cannot get daily task list.");
    return {};
  }
  RecalculateDate();
  return InDisplayOrder(*this, Tables::TbDailyTask.DataList());
}
std::vector<int> TaskData::GetDisplayWeeklyTaskList() {
  if (!CanRead(Tables::TbWeeklyTask)) {
    Log::Error("ConfigSystem or TbWeeklyTask not initialized. Cannot get weekly task list.");
    return {};
  }
  RecalculateWeekDate();
  return InDisplayOrder(*this, Tables::TbWeeklyTask.DataList());
}

// Of a chain of achievements only the next step is shown: the one before it must have been taken.
std::vector<int> TaskData::GetDisplayAchievementList() const {
  Places places;
  for (const auto& row : Tables::TbAchievementTask.DataList()) {
    GameTaskStatus status = achievementTaskStatus.Get(row.TaskId);
    const int before = row.PreTaskId.value_or(0);
    bool isNext = before <= 0 || achievementTaskStatus.Get(before).isCollected;
    if (isNext && !status.isCollected) places.emplace_back(!status.isFinished, row.TaskId);
  }
  return Sorted(std::move(places));
}

const GameTaskStatusWithProgress* TaskData::GetWeeklyTaskStatus(int weeklyTaskId) {
  RecalculateWeekDate();
  return weeklyTaskStatus.Find(weeklyTaskId);
}
std::vector<GameTaskStatusWithProgress> TaskData::GetAllWeeklyTasks() {
  RecalculateWeekDate();
  std::vector<GameTaskStatusWithProgress> all;
  for (const auto& entry : weeklyTaskStatus) all.push_back(entry.second);
  return all;
}
