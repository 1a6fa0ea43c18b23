#include "game/player/BattlePassData.h"

#include "base/Contains.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/player/ResData.h"

using Tables::TbBattlePassInfo, Tables::TbBattlePassDetail;

namespace {
using Detail = BattlePassData::BattlePassDetailData;

// By pass type, from 1 on.
struct Track {
  bool Detail::* isUnlocked;  // null: free for all
  std::vector<int> Detail::* claimed;
  Config::RewardBean Config::BattlePassDetail::* reward;
  Config::RewardBean Config::BattlePassInfo::* maxReward;  // of each level beyond the last one

  bool IsOpen(const Detail& season) const { return !isUnlocked || season.*isUnlocked; }
  bool IsClaimed(const Detail& season, int level) const { return Contains(season.*claimed, level); }
  bool IsDue(const Detail& season, int level) const { return IsOpen(season) && !IsClaimed(season, level); }
};
constexpr Track Tracks[] = {
    {nullptr, &Detail::freeClaimList, &Config::BattlePassDetail::Pass1Reward, &Config::BattlePassInfo::Pass1MaxReward},
    {&Detail::isUnlockVip1, &Detail::vip1ClaimList, &Config::BattlePassDetail::Pass2Reward,
     &Config::BattlePassInfo::Pass2MaxReward},
    {&Detail::isUnlockVip2, &Detail::vip2ClaimList, &Config::BattlePassDetail::Pass3Reward,
     &Config::BattlePassInfo::Pass3MaxReward}};
int64_t NowSeconds() { return Util::DateUtils::GetFixedZoneTimeSeconds(); }

const Config::BattlePassInfo* SeasonNow() {  // null between two seasons
  const auto& seasons = TbBattlePassInfo.DataList();
  const auto found = std::ranges::find_if(
      seasons, [](const auto& row) { return row.StartTime <= NowSeconds() && NowSeconds() <= row.EndTime; });
  return found == seasons.end() ? nullptr : &*found;
}
}  // namespace

// ---- Seasons

Task<> BattlePassData::InitBattlePassData() {
  co_await Delay(0.3);
  RecalculateSeason();
}

void BattlePassData::RecalculateSeason() {
  const Config::BattlePassInfo* season = TbBattlePassInfo.GetOrDefault(CurrentSeason);
  if (CurrentSeason != -1 && !season) {
    Log::Error("There is no battle pass season {}", CurrentSeason);
    if (!SeasonNow()) return;  // a newer version of the game may know it
  }
  const bool isOver = !season || season->EndTime < NowSeconds();
  const bool wasAhead = season && NowSeconds() < season->StartTime && SeasonNow();  // the clock
  if (isOver || wasAhead) {
    if (CurrentSeason != -1) FinishSeason();
    CheckOpenNewSeason();
  }
  SaveData();
}
// A season that was left because of a wrong clock continues with its record.
void BattlePassData::CheckOpenNewSeason() {
  Resources().ClearRes(ResType::ExpBattlePass);
  const Config::BattlePassInfo* next = SeasonNow();
  if (!next) return;
  CurrentSeason = next->SeaonId;
  if (const int exp = battlePassDetailData[CurrentSeason].exp) Resources().AddRes(ResType::ExpBattlePass, exp);
}
void BattlePassData::FinishSeason() {
  LastSeason = std::exchange(CurrentSeason, -1);
  LastBattleExp = battlePassDetailData[LastSeason].exp = Resources().GetRes(ResType::ExpBattlePass);
}

BattlePassData::BattlePassDetailData* BattlePassData::GetCurrenBattlePassDetailData() {
  return TbBattlePassInfo.GetOrDefault(CurrentSeason) ? battlePassDetailData.Find(CurrentSeason) : nullptr;
}
int64_t BattlePassData::GetSeasonLeftTime() const {
  return std::max<int64_t>(0, TbBattlePassInfo.Get(CurrentSeason).EndTime - NowSeconds());
}

// ---- Levels and paid tracks

// Limited, since each level is claimed and stored by itself: a gift code may bring any number, and the game would count
// for hours. Four weeks of play stay far below the limit.
int BattlePassData::Level() const {
  constexpr int Last = 1000;
  int perLevel = TbBattlePassInfo.Get(CurrentSeason).ExpPerLevel;
  return perLevel == 0 ? 0 : std::min(Resources().GetRes(ResType::ExpBattlePass) / perLevel, Last);
}
void BattlePassData::AddBattlePassLevel(int level) {
  Resources().AddRes(ResType::ExpBattlePass, level * TbBattlePassInfo.Get(CurrentSeason).ExpPerLevel);
}
void BattlePassData::UnlockPass(bool BattlePassDetailData::* track, const char* error, int levels) {
  BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  if (!season) return Log::Error("{}", error);
  season->*track = true;
  AddBattlePassLevel(levels);
  SaveData();
  OnBattlePassVipChange.Send();
}

// ---- Claiming

const Config::RewardBean* BattlePassData::GetReward(int level, int passType) const {
  const Config::BattlePassInfo* info = TbBattlePassInfo.GetOrDefault(CurrentSeason);
  if (!info) return nullptr;
  const Track& track = Tracks[passType - 1];
  const Config::BattlePassDetail* row = TbBattlePassDetail.Get(CurrentSeason, level);
  const Config::RewardBean* reward = level > info->MaxLevel ? &(info->*track.maxReward)
                                     : row                  ? &(row->*track.reward)
                                                            : nullptr;
  return reward && reward->ItemId ? reward : nullptr;
}
bool BattlePassData::IsTrackOpen(int passType) {
  const BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  return season && Tracks[passType - 1].IsOpen(*season);
}
bool BattlePassData::IsClaimed(int level, int passType) {
  const BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  return season && Tracks[passType - 1].IsClaimed(*season, level);
}

bool BattlePassData::CanClaim() {
  const BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  for (int level = 1; season && level <= Level(); level++)
    for (int passType = 1; passType <= 3; passType++)
      if (Tracks[passType - 1].IsDue(*season, level) && GetReward(level, passType)) return true;
  return false;
}

std::vector<Config::RewardBean> BattlePassData::CollectAllAvailableRewards() {
  std::vector<Config::RewardBean> rewards;
  BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  if (!season) return rewards;
  int reached = Level();
  for (int level = 1; level <= reached; level++)
    for (int passType = 1; passType <= 3; passType++) {
      const Config::RewardBean* reward = GetReward(level, passType);
      const Track& track = Tracks[passType - 1];
      if (!reward || !track.IsDue(*season, level)) continue;
      rewards.push_back(*reward);
      (season->*track.claimed).push_back(level);
    }
  if (!rewards.empty()) SaveData();
  return rewards;
}
void BattlePassData::CollectReward(int level, int passType) {
  BattlePassDetailData* season = GetCurrenBattlePassDetailData();
  if (!season) return Log::Error("CollectReward 错误,没有数据");
  if (passType < 1 || passType > 3) return;
  (season->*Tracks[passType - 1].claimed).push_back(level);
  SaveData();
}
