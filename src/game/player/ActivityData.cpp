// Periods and their states.
#include "game/player/ActivityData.h"

#include <algorithm>

#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowDialog.h"
#include "game/config/Season.h"

namespace {
using Config::ActivityInfo;

constexpr int64_t UPCOMING_CACHE_UPDATE_INTERVAL = 60;  // seconds

bool IsOpen(ActivityState state) { return state == ActivityState::Active || state == ActivityState::ClaimOnly; }

bool HasLater(OwnedList<ActivityRuntimeInfo>& list, const ActivityRuntimeInfo& than) {
  return list.FindIf([&](const auto& info) { return info.mode == than.mode && info.activityId > than.activityId; });
}

std::vector<const ActivityInfo*> PeriodsOf(const std::string& mode) {  // by ActivityId
  std::vector<const ActivityInfo*> periods;
  for (const ActivityInfo& row : Tables::TbActivityInfo.DataList())
    if (row.Mode == mode) periods.push_back(&row);
  std::ranges::sort(periods, {}, &ActivityInfo::ActivityId);
  return periods;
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
ActivityState ActivityData::GetCurrentActivityState(const std::string& mode) {
  if (const ActivityRuntimeInfo* info = GetCurrentRuntimeInfo(mode)) return GetActivityState(mode, info->activityId);
  const int64_t now = GetServerNowUtcSec();
  const bool hasNext = std::ranges::any_of(PeriodsOf(mode), [&](const auto* row) { return row->StartTime > now; });
  return hasNext ? ActivityState::Upcoming : ActivityState::Ended;
}
ActivityState ActivityData::GetCurrentActivityStateFast(const std::string& mode) {
  if (ShouldUpdateActivityStates()) return GetCurrentActivityState(mode);
  if (const ActivityState* known = m_activityStateCache.Find(mode)) return *known;
  return m_activityStateCache[mode] = GetCurrentActivityState(mode);
}
bool ActivityData::IsActivityOpen(const std::string& mode) { return IsOpen(GetCurrentActivityStateFast(mode)); }
bool ActivityData::CheckActivityEndAndShowConfirm(const std::string& mode) {
  if (GetCurrentActivityStateFast(mode) != ActivityState::Ended) return false;
  ShowAlertDialog("", "活动已结束");
  return true;
}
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
  if (ShouldUpdateUpcomingCache()) {
    ClearUpcomingCache();
    const int64_t now = GetServerNowUtcSec();
    for (const ActivityInfo& row : Tables::TbActivityInfo.DataList()) {
      const ActivityInfo*& next = m_upcomingActivityCache[row.Mode];
      if (row.StartTime > now && (!next || row.StartTime < next->StartTime)) next = &row;
    }
    m_lastUpcomingCacheUpdateTime = now;
  }
  return m_upcomingActivityCache.Get(mode);
}
bool ActivityData::ShouldUpdateUpcomingCache() const {
  return GetServerNowUtcSec() - m_lastUpcomingCacheUpdateTime > UPCOMING_CACHE_UPDATE_INTERVAL;
}
void ActivityData::ClearUpcomingCache() {
  m_upcomingActivityCache.clear();
  ForceRefreshUpcomingCache();
}

ActivityState ActivityData::GetActivityStateWithMutex(const std::string& mode, int activityId) {
  const ActivityState state = GetActivityState(mode, activityId);
  if (state != ActivityState::Upcoming) return state;
  const ActivityInfo* before = nullptr;
  for (const ActivityInfo* row : PeriodsOf(mode))
    if (row->ActivityId < activityId) before = row;
  return before && GetServerNowUtcSec() < before->EndTime ? ActivityState::Ended : state;
}
OrderedMap<int, ActivityState> ActivityData::GetAllActivityStatesWithMutex(const std::string& mode) {
  OrderedMap<int, ActivityState> states;
  for (const ActivityInfo* row : PeriodsOf(mode))
    states[row->ActivityId] = GetActivityStateWithMutex(mode, row->ActivityId);
  return states;
}
std::optional<int> ActivityData::GetCurrentAvailableActivityId(const std::string& mode) {
  for (auto& [activityId, state] : GetAllActivityStatesWithMutex(mode))
    if (IsOpen(state)) return activityId;
  return {};
}

bool ActivityData::ValidateActivityConfig(const std::string& mode) {
  const int64_t now = GetServerNowUtcSec();
  const ActivityInfo* before = nullptr;
  int active = 0;
  for (const ActivityInfo* row : PeriodsOf(mode)) {
    if (before && row->StartTime < before->EndTime) {
      Log::Error("活动配置错误: {} 第{}期结束时间({}) > 第{}期开始时间({})", mode, before->ActivityId, before->EndTime,
                 row->ActivityId, row->StartTime);
      return false;
    }
    active += EvaluateActivityState(*row, now) == ActivityState::Active;
    before = row;
  }
  if (active > 1) Log::Error("活动配置错误: {} 有{}个活动同时处于Active状态", mode, active);
  return active <= 1;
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
  return now < m_lastUpdateTime || (m_nextStateChangeTime != 0 && now >= m_nextStateChangeTime);
}
void ActivityData::BeginDuePeriods() {
  if (!ShouldUpdateActivityStates()) return;
  Guarded("更新活动状态时发生错误", [&] { UpdateActivityStates(GetServerNowUtcSec()); });
  OnActivityStateChange.Send();
}

void ActivityData::UpdateActivityStates(int64_t now) {
  ClearAllActivityStateCache();
  ClearUpcomingCache();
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
  m_nextStateChangeTime = m_lastUpdateTime = 0;
  ClearAllActivityStateCache();
  ClearUpcomingCache();
  GameDataBase::Clear();
}
