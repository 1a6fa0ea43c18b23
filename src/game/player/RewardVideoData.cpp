#include "game/player/RewardVideoData.h"

#include "game/common/DateUtils.h"
#include "game/config/Shop.h"
#include "game/player/ActivityRedDotManager.h"

Task<> RewardVideoData::InitRewardVideoData() {
  co_await Delay(0.3);
  RecalculateDate();
}
void RewardVideoData::RecalculateDate() {
  std::string today = Util::DateUtils::GetFormattedDate();
  if (refreshDate == today) return;
  rewardVideoDetailData.clear();
  refreshDate = today;
  SaveData();
}

RewardVideoStatus RewardVideoData::GetStatus(const std::string& rewardKey) const {
  if (refreshDate != Util::DateUtils::GetFormattedDate()) return {};
  return rewardVideoDetailData.Get(rewardKey);
}
DateTime RewardVideoData::GetNextRewardTime(const std::string& rewardKey) const {
  const Config::RewardVideoInfo& row = Tables::TbRewardVideoInfo.Get(rewardKey);
  RewardVideoStatus status = GetStatus(rewardKey);
  DateTime midnight = Util::DateUtils::GetNextDayZeroTime();
  if (row.DayCount != 0 && status.useCount >= row.DayCount) return midnight;
  if (status.lastUseTime.IsNever()) return {};
  return std::min(status.lastUseTime.AddHours(row.IntervalHour), midnight);
}
bool RewardVideoData::IsCoolingDown(const std::string& rewardKey) const {
  return Util::DateUtils::GetFixedZoneTime() < GetNextRewardTime(rewardKey);
}

void RewardVideoData::UseRewardVideo(const std::string& rewardKey) {
  RecalculateDate();
  RewardVideoStatus& status = rewardVideoDetailData[rewardKey];
  status.useCount++;
  status.lastUseTime = Util::DateUtils::GetFixedZoneTime();
  totalUseCount[rewardKey]++;
  SaveData();
  ActivityRedDotManager::RefreshRedDotState();
}
