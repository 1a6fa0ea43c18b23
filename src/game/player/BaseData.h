#pragma once
// The first start of the game, the number of days played, and small daily rewards.
#include "base/Task.h"
#include "game/save/GameDataBase.h"

class BaseData : public GameDataBase {
 public:
  int64_t installTime = 0;  // ticks of the first start, in the game's fixed zone; 0 until set
  std::string installDay;   // yyyy-MM-dd
  std::string lastPlayDay;  // yyyy-MM-dd; differs from today when a new day has begun
  int playDayCount = 0;
  bool isGetSidebarReward = false;   // today
  bool IsGetShortcutReward = false;  // once for ever
  int shareVideoRewardCount = 0;     // today

  // At every start, and when a day begins while the game runs. Done once this login is counted.
  Task<> InitBaseDate();
  void RefreshByDay();

  void SetSideBarReward(bool isGet);
  void SetShortcutReward(bool isGet);

  // Rewards for shared videos: a few each day.
  void SuccessShareVideo();
  bool CanShareReward() const { return GetLeftShareRewardCount() > 0; }
  int GetLeftShareRewardCount() const;

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

BaseData& PlayerRecord();  // of the current profile
