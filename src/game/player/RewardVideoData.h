#pragma once
// How often each kind of reward video was watched, today and ever, and when it may be watched again.
#include "base/DateTime.h"
#include "base/Task.h"
#include "game/save/GameDataBase.h"

struct RewardVideoStatus {
  int useCount = 0;      // today
  DateTime lastUseTime;  // in the game's fixed zone
  RECORD_DECLARE()
};

class RewardVideoData : public GameDataBase {
 public:
  OrderedMap<std::string, int> totalUseCount;
  OrderedMap<std::string, RewardVideoStatus> rewardVideoDetailData;  // emptied on every new day
  std::string refreshDate;                                           // yyyy-MM-dd

  Task<> InitRewardVideoData();
  void RecalculateDate();

  RewardVideoStatus GetStatus(const std::string& rewardKey) const;  // of today, also before the daily reset has run
  // `IsNever` when it was not used today. Throws KeyNotFound for a key that TbRewardVideoInfo lacks.
  DateTime GetNextRewardTime(const std::string& rewardKey) const;
  bool IsCoolingDown(const std::string& rewardKey) const;
  void UseRewardVideo(const std::string& rewardKey);  // after the reward was earned, by video or otherwise

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

RewardVideoData& RewardVideos();  // of the current profile
