#pragma once
// Counts what the player does: kills, draws, cleared stages. Every change goes on to the tasks, which have no other
// source. A battle has counters of its own, which are added when it is decided, and once more when it is left.
#include "base/Task.h"
#include "game/save/GameDataBase.h"

enum class TaskConditionType;

class GameProgressData : public GameDataBase {
 public:
  OrderedMap<TaskConditionType, int> dataDict;  // a condition that was never counted is absent

  void AddData(TaskConditionType key, int value);
  Task<> AddDataAsync(TaskConditionType key, int value, int delayMs);  // of game time
  void SetMaxData(TaskConditionType key, int setValue);                // for best values: never lowers
  int GetData(TaskConditionType key) const { return dataDict.Get(key); }
  void ClearData(TaskConditionType key);

  // ---- A battle: from its first moment until it is left, won or lost
  void BeginTempCollect();  // no effect while a battle is already counted
  void AddTempData(TaskConditionType key, int value);
  const OrderedMap<TaskConditionType, int>& TempData() const { return tempDict; }  // so far
  void EndTempCollect();

  // Stage tasks of a battle: a "no action" task is met unless the action happened, a requirement once it was recorded.
  void SetTempStatus(TaskConditionType taskType, bool status);
  bool GetTempStatus(TaskConditionType taskType, bool defaultValue) const {
    return tempStatusDict.Get(taskType, defaultValue);
  }
  void InitializeNoActionTask(TaskConditionType t) { SetTempStatus(t, true); }
  void RecordNoActionTaken(TaskConditionType t) { SetTempStatus(t, false); }
  bool IsNoActionTaskCompleted(TaskConditionType t) const { return GetTempStatus(t, true); }
  void InitializeRequirementTask(TaskConditionType t) { SetTempStatus(t, false); }
  void RecordRequirementCompleted(TaskConditionType t) { SetTempStatus(t, true); }
  bool IsRequirementTaskCompleted(TaskConditionType t) const { return GetTempStatus(t, false); }

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  bool IsCollecting() const;  // logs an error when not

  OrderedMap<TaskConditionType, int> tempDict;
  OrderedMap<TaskConditionType, bool> tempStatusDict;
  bool isTempCollecting = false;
};

GameProgressData& Progress();  // of the current profile
