#include "game/player/GameProgressData.h"

#include "game/player/ActivityData.h"
#include "game/player/TaskData.h"

namespace {
void Raise(OrderedMap<TaskConditionType, int>& counters, TaskConditionType key, int by) {
  int& counter = counters[key];
  counter = ToInt(double(counter) + by);  // stops at the largest number instead of turning negative
}
}  // namespace

void GameProgressData::AddData(TaskConditionType key, int value) {
  Raise(dataDict, key, value);
  Tasks().CalculateAchievementByTaskCondition(key);
  Tasks().UpdateWeeklyTaskProgress(key, value);
  Tasks().UpdateDailyTaskProgress(key, value);
  Activities().UpdateActivityTaskProgress(key, value);
  SaveData();
}

Task<> GameProgressData::AddDataAsync(TaskConditionType key, int value, int delayMs) {
  co_await Delay(delayMs / 1000.0);
  AddData(key, value);
}

// Activities keep the best values of their own period: they also need values below the player's record.
void GameProgressData::SetMaxData(TaskConditionType key, int setValue) {
  for (const char* mode : {"endless", "tower"}) Activities().SetActivityTaskMaxProgress(mode, key, setValue);
  for (const char* mode : {"endless", "tower"}) Activities().SetDailyActivityTaskMaxProgress(mode, key, setValue);

  int old = GetData(key);
  if (old >= setValue) return;
  dataDict[key] = setValue;
  Tasks().CalculateAchievementByTaskCondition(key);
  Tasks().UpdateWeeklyTaskProgress(key, setValue - old);
  Tasks().UpdateDailyTaskProgress(key, setValue - old);
  SaveData();
}

void GameProgressData::ClearData(TaskConditionType key) {
  dataDict[key] = 0;
  SaveData();
}

void GameProgressData::BeginTempCollect() {
  if (isTempCollecting) return;
  isTempCollecting = true;
  tempDict.clear();
  tempStatusDict.clear();
}

bool GameProgressData::IsCollecting() const {
  if (!isTempCollecting) Log::Error("没有开始记录TempCollect");
  return isTempCollecting;
}

void GameProgressData::AddTempData(TaskConditionType key, int value) {
  if (IsCollecting()) Raise(tempDict, key, value);
}

void GameProgressData::SetTempStatus(TaskConditionType taskType, bool status) {
  if (IsCollecting()) tempStatusDict[taskType] = status;
}

void GameProgressData::EndTempCollect() {
  if (!isTempCollecting) return;
  isTempCollecting = false;
  tempStatusDict.clear();
  auto counted = std::exchange(tempDict, {});
  for (const auto& [key, value] : counted) Raise(dataDict, key, value);

  for (const auto& [key, value] : counted) {
    Tasks().UpdateWeeklyTaskProgress(key, value);
    Tasks().UpdateDailyTaskProgress(key, value);
    Activities().UpdateActivityTaskProgress(key, value);
  }
  Tasks().CalculateAchievement();
  SaveData();
}
