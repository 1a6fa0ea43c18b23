#pragma once
// The seasons of the battle pass and what was claimed on their three tracks. The level is not stored: it follows from
// ExpBattlePass in the wallet, which begins at 0 with every season.
#include "base/Task.h"
#include "game/save/GameDataBase.h"

namespace Config {
struct RewardBean;
}

class BattlePassData : public GameDataBase {
 public:
  struct BattlePassDetailData {
    bool isUnlockVip1 = false, isUnlockVip2 = false;               // the paid tracks
    std::vector<int> freeClaimList, vip1ClaimList, vip2ClaimList;  // levels in the order claimed
    int exp = 0;                                                   // what the player had when the season was left

    static constexpr SavedAs Saved[] = {{"exp", "exp", SavedAs::UnlessEmpty}};
    RECORD_DECLARE()
  };

  // -1 for none.
  int LastSeason = -1;
  int LastBattleExp = -1;  // what the player had when that season ended
  int CurrentSeason = -1;
  OrderedMap<int, BattlePassDetailData> battlePassDetailData;  // by season

  // Seasons change when the profile is loaded, not while the game runs. What was not claimed by then is gone.
  Task<> InitBattlePassData();
  void RecalculateSeason();
  BattlePassDetailData* GetCurrenBattlePassDetailData();  // null while no season runs
  int64_t GetSeasonLeftTime() const;                      // seconds; only while a season runs

  void UnlockPassVip1() { UnlockPass(&BattlePassDetailData::isUnlockVip1, "UnlockPassVip1 Error", 10); }
  void UnlockPassVip2() { UnlockPass(&BattlePassDetailData::isUnlockVip2, "UnlockPassVip2 Error", 15); }
  void AddBattlePassLevel(int level);

  // Of the running season. Tracks are 1 to 3, the first one free; the reward of a level beyond the last one repeats.
  int Level() const;
  const Config::RewardBean* GetReward(int level, int passType) const;  // null for none
  bool IsTrackOpen(int passType);
  bool IsClaimed(int level, int passType);

  bool CanClaim();
  std::vector<Config::RewardBean> CollectAllAvailableRewards();  // marks them as claimed; the caller grants them
  void CollectReward(int level, int passType);                   // marks one level; passType is 1 to 3

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  void CheckOpenNewSeason();
  void FinishSeason();
  void UnlockPass(bool BattlePassDetailData::* track, const char* error, int levels);
};

BattlePassData& BattlePass();  // of the current profile
