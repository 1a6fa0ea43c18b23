// Periods and their states.
#include "game/player/ActivityData.h"

#include <algorithm>

#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/config/Season.h"

namespace {
using Config::ActivityInfo;

bool IsOpen(ActivityState state) { return state == ActivityState::Active || state == ActivityState::ClaimOnly; }

bool HasLater(OwnedList<ActivityRuntimeInfo>& list, const ActivityRuntimeInfo& than) {
  return list.FindIf([&](const auto& info) { return info.mode == than.mode && info.activityId > than.activityId; });
}

// They stay in the profile, but are not used.
void LogUnknownRows(ActivityData& data) {
  for (ActivityRuntimeInfo& info : data.CurActivityInfos) {
    if (!Tables::TbActivityInfo.Get(info.mode, info.activityId))
      Log::Warning("The profile contains the activity '{}' with period {}, which is not in the tables", info.mode,
                   info.activityId);
    for (bool isDailyTask : {true, false})
      for (auto& [taskId, status] : info.Tasks(isDailyTask))
        if (!ActivityData::GetActivityTaskConfig(info.mode, isDailyTask, taskId))
          Log::Warning("The profile contains the activity '{}' with task {}, which is not in the tables", info.mode,
                       taskId);
  }
  for (auto& record : data.settleRes)
    for (auto& [itemId, count] : record.res)
      if (!Tables::TbItemBaseInfo.GetOrDefault(itemId))
        Log::Warning("The profile contains a reward of the activity '{}' with item {}, which is not in the tables",
                     record.mode, itemId);
}
}  // namespace

void ActivityData::InitActivityData() {
  LogUnknownRows(*this);
  if (!Tables::TbActivityInfo.DataList().empty()) UpdateActivityStates(GetServerNowUtcSec());
  RefreshDailyTasksOnly();
  FollowPeriods();
}

int64_t ActivityData::GetServerNowUtcSec() { return Util::DateUtils::GetFixedZoneTimeSeconds(); }

// ---- States

ActivityState ActivityData::EvaluateActivityState(const ActivityInfo& row, int64_t now) {
  if (now < row.StartTime) return ActivityState::Upcoming;
  if (now < row.ProduceEnd) return ActivityState::Active;
  return now < row.EndTime ? ActivityState::ClaimOnly : ActivityState::Ended;
}
ActivityState ActivityData::GetActivityState(const std::string& mode, int activityId) {
  const ActivityInfo* row = Tables::TbActivityInfo.Get(mode, activityId);
  return row ? EvaluateActivityState(*row, GetServerNowUtcSec()) : ActivityState::Ended;
}
ActivityState ActivityData::GetCurrentActivityStateFast(const std::string& mode) {
  if (const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode)) return GetActivityState(mode, info->activityId);
  return GetNextUpcomingActivity(mode) ? ActivityState::Upcoming : ActivityState::Ended;
}
bool ActivityData::IsActivityOpen(const std::string& mode) { return IsOpen(GetCurrentActivityStateFast(mode)); }
bool ActivityData::HasActivityOutput(const std::string& mode, int activityId) {
  return GetActivityState(mode, activityId) == ActivityState::Active;
}
bool ActivityData::CanCollectActivityReward(const std::string& mode, int activityId) {
  return IsOpen(GetActivityState(mode, activityId));
}

// While the clock was ahead, a later period may have begun: the earliest is the one that runs.
ActivityRuntimeInfo* ActivityData::GetCurrentRuntimeInfo(const std::string& mode) {
  ActivityRuntimeInfo* current = nullptr;
  for (ActivityRuntimeInfo& info : CurActivityInfos)
    if (info.mode == mode && (!current || info.activityId < current->activityId)) current = &info;
  return current;
}
const ActivityInfo* ActivityData::GetCurrentActivityInfo(const std::string& mode) {
  const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode);
  return info ? Tables::TbActivityInfo.Get(mode, info->activityId) : nullptr;
}
const ActivityInfo* ActivityData::GetNextUpcomingActivity(const std::string& mode) {
  const int64_t now = GetServerNowUtcSec();
  const ActivityInfo* next = nullptr;
  for (const ActivityInfo& row : Tables::TbActivityInfo.DataList())
    if (row.Mode == mode && row.StartTime > now && (!next || row.StartTime < next->StartTime)) next = &row;
  return next;
}

// ---- From one period to the next

ActivityRuntimeInfo* ActivityData::Find(OwnedList<ActivityRuntimeInfo>& list, const std::string& mode, int activityId) {
  return list.FindIf([&](const auto& info) { return info.mode == mode && info.activityId == activityId; });
}

// Polls the calendar instead of waiting for the next change: game time stands still while the phone sleeps.
Task<> ActivityData::FollowPeriods() {
  while (true) {
    co_await Delay(1);
    BeginDuePeriods();
  }
}
bool ActivityData::ShouldUpdateActivityStates() const {
  const int64_t now = GetServerNowUtcSec();  // earlier than the last update if the clock was ahead then
  return m_nextStateChangeTime != 0 && (now >= m_nextStateChangeTime || now < m_lastUpdateTime);
}
void ActivityData::BeginDuePeriods() {
  if (!ShouldUpdateActivityStates()) return;
  Guarded("更新活动状态时发生错误", [&] { UpdateActivityStates(GetServerNowUtcSec()); });
  OnActivityStateChange.Send();
}

void ActivityData::UpdateActivityStates(int64_t now) {
  m_lastUpdateTime = now;
  m_nextStateChangeTime = 0;
  for (const ActivityInfo& row : Tables::TbActivityInfo.DataList())
    for (int64_t change : {row.StartTime, row.ProduceEnd, row.EndTime})
      if (change > now && (m_nextStateChangeTime == 0 || change < m_nextStateChangeTime))
        m_nextStateChangeTime = change;
  CleanupExpiredActivities();
  BeginStartedPeriods(now);
}

void ActivityData::CleanupExpiredActivities() {
  std::vector<ActivityRuntimeInfo*> ended;
  for (ActivityRuntimeInfo& info : CurActivityInfos)
    if (GetActivityState(info.mode, info.activityId) == ActivityState::Ended) ended.push_back(&info);
  for (ActivityRuntimeInfo* info : ended) {
    ActivityRuntimeInfo* past = Find(PassActivityInfos, info->mode, info->activityId);
    // Only once, and not when a wrong clock has already begun a later period: the wallet may hold the resources of that
    // one.
    const bool hasLeftovers =
        past ? past->hasLeftovers : !HasLater(CurActivityInfos, *info) && !HasLater(PassActivityInfos, *info);
    if (!past) past = &PassActivityInfos.emplace_back();
    *past = *info;
    past->hasLeftovers = hasLeftovers;
    CurActivityInfos.Erase(info);
  }
  if (!ended.empty()) SaveData();
}

void ActivityData::BeginStartedPeriods(int64_t now) {
  OrderedMap<std::string, const ActivityInfo*> running;  // the first of each mode
  for (const ActivityInfo& row : Tables::TbActivityInfo.DataList()) {
    if (!IsOpen(EvaluateActivityState(row, now))) continue;
    const ActivityInfo*& first = running[row.Mode];
    if (!first || row.ActivityId < first->ActivityId) first = &row;
  }
  for (auto& [mode, period] : running) {
    if (!Find(CurActivityInfos, mode, period->ActivityId))
      BeginPeriod(*period);
    else if (now < period->ProduceEnd)
      InitializeDailyTasksOnly(mode, period->ActivityId);
  }
}

void ActivityData::BeginPeriod(const ActivityInfo& period) {
  if (const ActivityRuntimeInfo* past = Find(PassActivityInfos, period.Mode, period.ActivityId)) {
    CurActivityInfos.emplace_back() = *past;  // closed while the clock was ahead: it continues with its old record
    InitializeDailyTasksOnly(period.Mode, period.ActivityId);
  } else {
    RefreshActivityTasks(period.Mode, period.ActivityId);
  }
  RefreshDailyTasksOnly();  // marks today as begun: else the next start would reset its daily tasks
}

void ActivityData::Clear() {
  m_nextStateChangeTime = 0;
  GameDataBase::Clear();
}
