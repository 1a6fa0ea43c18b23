#include "game/player/BaseData.h"

#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/config/GlobalConfig.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"

Task<> BaseData::InitBaseDate() {
  std::string today = Util::DateUtils::GetFormattedDate();
  GameProgressData& progress = Progress();
  if (installTime == 0) {
    installTime = Util::DateUtils::GetFixedZoneTime().ticks;
    installDay = today;
    LogEvent("Install", {});
  }
  if (lastPlayDay != today) {
    LogEvent("Login", {});
    lastPlayDay = today;
    playDayCount++;
    progress.AddDataAsync(TaskConditionType::LoginDay, 1, 2000);
    RefreshByDay();
  }
  SaveData();
  return progress.AddDataAsync(TaskConditionType::LoginTimes, 1, 2000);
}

void BaseData::RefreshByDay() {
  SetSideBarReward(false);
  shareVideoRewardCount = 0;
}

void BaseData::SetSideBarReward(bool isGet) {
  if (std::exchange(isGetSidebarReward, isGet) != isGet) SaveData();
}
void BaseData::SetShortcutReward(bool isGet) {
  if (std::exchange(IsGetShortcutReward, isGet) != isGet) SaveData();
}

void BaseData::SuccessShareVideo() {
  shareVideoRewardCount++;
  SaveData();
}
int BaseData::GetLeftShareRewardCount() const { return Tables::TbGameConfig->ShareRewardLimit - shareVideoRewardCount; }
