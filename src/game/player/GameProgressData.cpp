#include "game/player/GameProgressData.h"

#include "game/player/GameData.h"

namespace {
void Raise(OrderedMap<TaskConditionType, int>& counters, TaskConditionType key, int by) {
  int& counter = counters[key];
  counter = ToInt(double(counter) + by);  // stops at the largest number instead of turning negative
}
}  // namespace

void GameProgressData::AddData(TaskConditionType key, int value) {
  Raise(dataDict, key, value);
  GameData& player = GameData::Instance();
  player.taskData.CalculateAchievementByTaskCondition(key);
  player.taskData.UpdateWeeklyTaskProgress(key, value);
  player.taskData.UpdateDailyTaskProgress(key, value);
  player.activityData.UpdateActivityTaskProgress(key, value);
  SaveData();
}

Task<> GameProgressData::AddDataAsync(TaskConditionType key, int value, int delayMs) {
  co_await Delay(delayMs / 1000.0);
  AddData(key, value);
}

// Activities keep the best values of their own period: they also need values below the player's record.
void GameProgressData::SetMaxData(TaskConditionType key, int setValue) {
  GameData& player = GameData::Instance();
  for (const char* mode : {"endless", "tower"}) player.activityData.SetActivityTaskMaxProgress(mode, key, setValue);
  for (const char* mode : {"endless", "tower"})
    player.activityData.SetDailyActivityTaskMaxProgress(mode, key, setValue);

  int old = GetData(key);
  if (old >= setValue) return;
  dataDict[key] = setValue;
  player.taskData.CalculateAchievementByTaskCondition(key);
  player.taskData.UpdateWeeklyTaskProgress(key, setValue - old);
  player.taskData.UpdateDailyTaskProgress(key, setValue - old);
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

  GameData& player = GameData::Instance();
  for (const auto& [key, value] : counted) {
    player.taskData.UpdateWeeklyTaskProgress(key, value);
    player.taskData.UpdateDailyTaskProgress(key, value);
    player.activityData.UpdateActivityTaskProgress(key, value);
  }
  player.taskData.CalculateAchievement();
  SaveData();
}
