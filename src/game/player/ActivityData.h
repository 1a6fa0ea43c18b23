#pragma once
// The time-limited activities of the endless and the tower mode: their periods, tasks, exchanges and gifts, and what a
// period leaves behind when it is over.
#include <optional>

#include "base/Task.h"
#include "game/player/TaskStatus.h"
#include "game/save/GameDataBase.h"

enum class TaskConditionType;

namespace Config {
struct ActivityInfo;
struct ActivityTask;
}  // namespace Config

ENUM(ActivityState, Upcoming = 0,
     Active = 1,     // battles drop the activity's resource, tasks advance
     ClaimOnly = 2,  // rewards can still be claimed, and resources spent
     Ended = 3)

// One period of one mode. A battle keeps a Ref to it: the period may end meanwhile.
struct ActivityRuntimeInfo : Referable {
  std::string mode;  // "endless" or "tower"
  int activityId = 0;

  OrderedMap<int, GameTaskStatusWithProgress> dailyTaskStatus, taskStatus;  // by task id
  // The best value reached, for conditions that ask for one ("reach wave 20") instead of a count.
  OrderedMap<TaskConditionType, int> activityTaskProgress, dailyActivityTaskProgress;

  int maxStageNo = 0;                      // highest endless level or tower wave of the period
  int exchangeConsume = 0;                 // activity resource spent in the exchange
  OrderedMap<int, int> exchangeCountsV2;   // times taken, by exchange id
  OrderedMap<int, int> giftCountsV2;       // times taken, by gift id
  OrderedSet<std::string> vipFeatureKeys;  // features bought for this period
  int dailyDropResCount = 0;               // activity resource dropped in battles today
  bool hasLeftovers = false;               // of a closed period: its resources were not converted yet

  // Does not save: the code that saves the loot saves the activity with it.
  void AddDailyDropResCount(int addValue);
  auto& Tasks(bool isDailyTask) { return isDailyTask ? dailyTaskStatus : taskStatus; }
  auto& BestValues(bool isDailyTask) { return isDailyTask ? dailyActivityTaskProgress : activityTaskProgress; }

  static constexpr SavedAs Saved[] = {{"hasLeftovers", "hasLeftovers", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()
};

class ActivityData : public GameDataBase {
 public:
  // Items for the resources of a closed period, until the player has seen them.
  struct ActivitySettleRecord {
    std::string mode;
    OrderedMap<int, int> res;  // count by item id
    RECORD_DECLARE()
  };

  OwnedList<ActivityRuntimeInfo> CurActivityInfos;
  OwnedList<ActivityRuntimeInfo> PassActivityInfos;  // closed periods, in closing order
  OwnedList<ActivitySettleRecord> settleRes;         // at most one for each mode
  std::optional<std::string> refreshDate;            // yyyy-MM-dd of the last daily reset

  // ---- Periods and states. Every mode ("endless", "tower") has one period at a time, with a record from its beginning
  // to its end. Times are Unix seconds. At ProduceEnd and EndTime the next state has begun.
  void InitActivityData();
  static int64_t GetServerNowUtcSec();

  ActivityState GetCurrentActivityState(const std::string& mode);
  ActivityState GetCurrentActivityStateFast(const std::string& mode);  // the same, kept until the next change is due
  void ClearActivityStateCache(const std::string& mode) { m_activityStateCache.Erase(mode); }
  void ClearAllActivityStateCache() { m_activityStateCache.clear(); }
  bool IsActivityEnable(const std::string& mode) { return GetCurrentActivityStateFast(mode) == ActivityState::Active; }
  bool IsActivityOpen(const std::string& mode);                  // Active or ClaimOnly
  bool CheckActivityEndAndShowConfirm(const std::string& mode);  // true, and tells the player, when it is over
  static ActivityState GetActivityState(const std::string& mode, int activityId);
  static ActivityState EvaluateActivityState(const Config::ActivityInfo& row, int64_t now);
  static bool HasActivityOutput(const std::string& mode, int activityId);
  static bool CanCollectActivityReward(const std::string& mode, int activityId);

  ActivityRuntimeInfo* GetCurrentRuntimeInfo(const std::string& mode);          // null between two periods
  const Config::ActivityInfo* GetCurrentActivityInfo(const std::string& mode);  // null when there is none
  // Looked up again after a minute, or after a change of any state.
  const Config::ActivityInfo* GetNextUpcomingActivity(const std::string& mode);
  bool ShouldUpdateUpcomingCache() const;
  void ForceRefreshUpcomingCache() { m_lastUpcomingCacheUpdateTime = 0; }
  void ClearUpcomingCache();

  // The periods of a mode as a list in which each waits for the one before it: until that is over, it reads Ended.
  static ActivityState GetActivityStateWithMutex(const std::string& mode, int activityId);
  static OrderedMap<int, ActivityState> GetAllActivityStatesWithMutex(const std::string& mode);
  static std::optional<int> GetCurrentAvailableActivityId(const std::string& mode);  // the first open one
  static bool ValidateActivityConfig(const std::string& mode);  // false, and logged, when they overlap

  // Closes periods that are over and begins those that have started. Runs by itself when the next change is due.
  void UpdateActivityStates(int64_t now);
  bool ShouldUpdateActivityStates() const;
  int64_t GetNextStateChangeTime() const { return m_nextStateChangeTime; }
  void Clear() override;

  // ---- Tasks: of the day, or of the whole period. The progress counters (GameProgressData) feed them while the period
  // is active. Collecting marks a task as taken; the caller grants its reward.
  void UpdateActivityTaskProgress(TaskConditionType conditionType, int progressToAdd);
  // For conditions that ask for the best value reached; true when this one is better.
  bool SetActivityTaskMaxProgress(const std::string& mode, TaskConditionType conditionType, int maxValue) {
    return SetMaxProgress(mode, conditionType, maxValue, false);
  }
  bool SetDailyActivityTaskMaxProgress(const std::string& mode, TaskConditionType conditionType, int maxValue) {
    return SetMaxProgress(mode, conditionType, maxValue, true);
  }
  bool RefreshActivityTasks(const std::string& mode, int activityId);      // begins a period, or its season tasks anew
  void InitializeDailyTasksOnly(const std::string& mode, int activityId);  // adds those that it lacks, of both kinds
  void RefreshDailyTasksOnly();  // at the first start of a day, and when a period begins
  bool RecalculateDate();        // calls it; true when the tasks are those of today

  bool CollectActivityTaskRewards(const std::string& mode, const std::vector<int>& taskList, bool isDailyTask);
  bool CollectActivityTaskReward(const std::string& mode, TaskConditionType conditionType, bool isDailyTask);  // one
  std::vector<GameTaskStatusWithProgress> GetAllActivityTasks(const std::string& mode, bool isDailyTask);
  const GameTaskStatusWithProgress* GetActivityTaskStatus(const std::string& mode, int taskId, bool isDailyTask);
  static const Config::ActivityTask* GetActivityTaskConfig(const std::string& mode, bool isDailyTask, int taskId);
  std::vector<int> GetAllCanCollectActivityTaskList(const std::string& mode, bool isDailyTask);
  bool CanCollectActivity(const std::string& mode) {
    return CanCollectActivitySeasonTask(mode) || CanCollectActivityDailyTask(mode);
  }
  bool CanCollectActivityDailyTask(const std::string& mode) {
    return !GetAllCanCollectActivityTaskList(mode, true).empty();
  }
  bool CanCollectActivitySeasonTask(const std::string& mode) {
    return !GetAllCanCollectActivityTaskList(mode, false).empty();
  }
  // As the task window shows them: claimable ones first, claimed ones last.
  std::vector<int> GetDisplayDailyTaskList(const std::string& mode) { return GetDisplayActivityTaskList(mode, true); }
  std::vector<int> GetDisplayActivityTaskList(const std::string& mode, bool isDailyTask);

  // ---- Counters of the running period. Setters return false, and change nothing, when it forbids the change.
  int GetGiftCount(const std::string& mode, int giftId) { return GetCount(mode, Gifts, giftId); }
  bool SetGiftCount(const std::string& mode, int giftId, int count) { return SetCount(mode, Gifts, giftId, count); }
  bool AddGiftCount(const std::string& mode, int giftId, int amount) { return AddCount(mode, Gifts, giftId, amount); }
  bool IsGiftLimitReached(const std::string& mode, int giftId, int maxLimit) {  // a limit of 0 is none
    return maxLimit > 0 && GetGiftCount(mode, giftId) >= maxLimit;
  }
  bool ResetGiftCount(const std::string& mode, int giftId) { return ResetCount(mode, Gifts, giftId); }
  bool ResetAllGiftCounts(const std::string& mode) { return ResetCount(mode, Gifts); }

  int GetExchangeCount(const std::string& mode, int exchangeId) { return GetCount(mode, Exchanges, exchangeId); }
  bool SetExchangeCount(const std::string& mode, int exchangeId, int count) {
    return SetCount(mode, Exchanges, exchangeId, count);
  }
  bool AddExchangeCount(const std::string& mode, int exchangeId, int amount) {
    return AddCount(mode, Exchanges, exchangeId, amount);
  }
  bool IsExchangeLimitReached(const std::string& mode, int exchangeId, int maxLimit) {
    return maxLimit > 0 && GetExchangeCount(mode, exchangeId) >= maxLimit;
  }
  bool ResetExchangeCount(const std::string& mode, int exchangeId) { return ResetCount(mode, Exchanges, exchangeId); }
  bool ResetAllExchangeCounts(const std::string& mode) { return ResetCount(mode, Exchanges); }

  int GetExchangeConsume(const std::string& mode);
  bool AddExchangeConsume(const std::string& mode, int amount);
  bool SetExchangeConsume(const std::string& mode, int amount);
  int GetMaxStageNo(const std::string& mode);
  bool SetMaxStageNo(const std::string& mode, int maxStageNo);
  bool UpdateMaxStageNo(const std::string& mode, int newStageNo);  // never lowers
  bool HasVipFeature(const std::string& mode, const std::string& vipFeatureKey);
  bool AddVipFeatureKey(const std::string& mode, const std::string& vipFeatureKey);

  // ---- Resources left when a mode's period ends are converted to other items when the player next opens the mode, not
  // before: a clock that was only ahead for a while must not cost them what they can still spend.
  void CalculateSettleRes(const std::string& mode);
  void CheckSettleRes(const std::string& mode);

  // ---- Countdown texts. A `word` names what ends.
  static std::string CalculateTimeUntilStart(int64_t startTime);
  static std::string CalculateTimeUntilEnd(int64_t endTime, const std::string& word);
  static int CalculateDaysUntilStart(int64_t startTime);  // whole days, 0 once it has begun
  static int CalculateDaysUntilEnd(int64_t endTime) { return CalculateDaysUntilStart(endTime); }
  static std::string FormatTime(int64_t timestamp);  // in the device's time zone

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  static ActivityRuntimeInfo* Find(OwnedList<ActivityRuntimeInfo>& list, const std::string& mode, int activityId);
  Task<> FollowPeriods();
  void BeginDuePeriods();
  void CleanupExpiredActivities();
  void BeginStartedPeriods(int64_t now);
  void BeginPeriod(const Config::ActivityInfo& period);
  bool SetMaxProgress(const std::string& mode, TaskConditionType conditionType, int maxValue, bool isDailyTask);

  using Counts = OrderedMap<int, int> ActivityRuntimeInfo::*;  // by id of the gift or exchange
  static constexpr Counts Gifts = &ActivityRuntimeInfo::giftCountsV2,
                          Exchanges = &ActivityRuntimeInfo::exchangeCountsV2;
  int GetCount(const std::string& mode, Counts counts, int id);
  bool SetCount(const std::string& mode, Counts counts, int id, int count);
  bool AddCount(const std::string& mode, Counts counts, int id, int amount);
  bool ResetCount(const std::string& mode, Counts counts, std::optional<int> id = {});  // without an id, all of them
  ActivityRuntimeInfo* GetOpenRecord(const std::string& mode);  // null unless something can still be taken

  int64_t m_nextStateChangeTime = 0;  // the next moment at which a period of any mode changes its state; 0 for none
  int64_t m_lastUpdateTime = 0;
  OrderedMap<std::string, ActivityState> m_activityStateCache;                   // by mode
  OrderedMap<std::string, const Config::ActivityInfo*> m_upcomingActivityCache;  // by mode
  int64_t m_lastUpcomingCacheUpdateTime = 0;
};

ActivityData& Activities();  // of the current profile
