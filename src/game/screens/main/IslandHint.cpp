#include "game/screens/main/IslandHint.h"

#include <ranges>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/StageInfo.h"
#include "game/common/StorePlatform.h"
#include "game/config/Endless.h"
#include "game/config/Gacha.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/player/BaseData.h"
#include "game/player/EnergyData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"

namespace {
template <class... A>
std::string Say(const char* key, const A&... values) {
  return FormatText(Localization::GetString(std::string("UIMainBase:") + key), values...);
}

// ---- Where to go. Stages and gates are named by their number, since their glow may be out of sight.

// The last won stage with a full chest, which is the nearest to the player, or empty.
std::string WaitingPresents(StageType chosen) {
  for (const Config::StageData& row : std::views::reverse(Tables::TbStageData.DataList())) {
    if (row.StageType != chosen) continue;
    const StageStatus* status = Stages().GetStageStatus({row.Chapter, row.Id, chosen});
    if (status && status->HasChest()) return Say("Presents", row.Chapter, row.Id);
  }
  return "";
}

// The gate that the stars suffice for, or empty.
std::string ReadyGate() {
  const StageInfo last = Stages().LastFinishNormalStageInfo;
  if (!Stages().CheckIsReadyToUnlockNextChapter(last.ChapterNo)) return "";
  return Say("Gate", last.ChapterNo, last.StageNo);
}

// The first stage of Medium, then of Hard, that is still to win. Once all are won, the first one that lacks a star:
// those of Hard are worth most.
std::string AfterTheLastStage() {
  const auto find = [](const char* key, StageType type, const auto& isDone) -> std::string {
    for (const Config::StageData& row : Tables::TbStageData.DataList())
      if (row.StageType == type && !isDone(StageInfo{row.Chapter, row.Id, type}))
        return Say(key, Localization::GetString(FormatText("StageType:{0}", type)), row.Chapter, row.Id);
    return "";
  };
  const auto isWon = [](const StageInfo& stage) { return Stages().IsWon(stage); };
  const auto hasAllStars = [](const StageInfo& stage) {
    const StageStatus* status = Stages().GetStageStatus(stage);
    return !status || std::ranges::all_of(status->StageTask, &GameTaskStatus::isFinished);
  };
  for (const StageType type : {StageType::Middle, StageType::Hard})
    if (std::string text = find("AllWon", type, isWon); !text.empty()) return text;
  for (const StageType type : {StageType::Hard, StageType::Middle, StageType::Normal})
    if (std::string text = find("StarsLeft", type, hasAllStars); !text.empty()) return text;
  return "";
}

StageInfo NextStage() { return StageData::GetNextNormalStageInfo(Stages().LastFinishNormalStageInfo); }

// The chapter behind the shut gate that lacks stars, or 0.
int ChapterWithoutStars() {
  const int chapter = NextStage().ChapterNo;
  if (chapter <= 1 || Stages().GetChapterStatus(chapter - 1) == ChapterStatus::Unlocked) return 0;
  const auto [have, need] = Unlocks().GetStarForUnlock(FormatText("chapter_{0}", chapter));
  return have < need ? chapter : 0;
}
std::string GateStars() {
  const int chapter = ChapterWithoutStars();
  if (!chapter) return "";
  const auto [have, need] = Unlocks().GetStarForUnlock(FormatText("chapter_{0}", chapter));
  return Say("GateStars", have, need);
}

// No stage glows while the next gate is shut, or when all are won: then the next difficulty waits.
std::string NextNormalStep() {
  const StageInfo next = NextStage();
  if (next.ChapterNo == 0) return AfterTheLastStage();
  if (next.ChapterNo == 1) return Say("Start");
  if (Stages().GetChapterStatus(next.ChapterNo - 1) == ChapterStatus::Unlocked)
    return Say("NextStage", next.ChapterNo, next.StageNo);
  return ChapterWithoutStars() ? GateStars() : ReadyGate();
}

// Medium and Hard begin at the first stage again, wherever the hero stands, and open a stage once it was won in the
// difficulty before.
std::string NextHarderStep(StageType chosen) {
  if (const std::string gate = ReadyGate(); !gate.empty()) return gate;  // stars are collected for it
  bool hasLocked = false;
  for (const Config::StageData& row : Tables::TbStageData.DataList()) {
    if (row.StageType != chosen) continue;
    const StageState state = Stages().GetStageState(row.Chapter, row.Id, chosen);
    if (state == StageState::Unlocked) return Say("NextStage", row.Chapter, row.Id);
    hasLocked |= state < StageState::Unlocked;
  }
  if (!hasLocked) return AfterTheLastStage();
  const auto before = static_cast<StageType>(static_cast<int>(chosen) - 1);
  return Say("WinBefore", Localization::GetString(FormatText("StageType:{0}", before)));
}

// ---- What to look forward to. Each is empty when there is no such thing now.

// In the harder difficulties the stars for the gate, which they are played for; before the gate what lies behind it.
std::string TheGate() {
  if (Stages().CurStageType != StageType::Normal) return GateStars();
  const int chapter = ChapterWithoutStars();
  return chapter ? Say("BehindGate", Localization::GetString(FormatText("Chapter:{0}", chapter))) : "";
}

// The next feature that the island will announce, and the stage that opens it.
std::string NextFeature() {
  const Config::UnlockConfig* nearest = nullptr;
  StageInfo opens;
  for (const Config::UnlockConfig& row : Tables::TbUnlockConfig.DataList()) {
    if (!row.IsShowUnlockInfo || row.UnlockData.LockType != FeatureLockType::StageUnlock) continue;
    if (Unlocks().IsUseUnlock(row.FeatureKey)) continue;
    const StageInfo stage = ReadStage(row.UnlockData.LockParam);
    if (nearest && std::pair(stage.ChapterNo, stage.StageNo) >= std::pair(opens.ChapterNo, opens.StageNo)) continue;
    nearest = &row;
    opens = stage;
  }
  if (!nearest) return "";
  return Say("Feature", opens.ChapterNo, opens.StageNo, Localization::GetString(nearest->FeatureNameKey));
}
// A player who has lost the next stage would rather hear what helps, or what else to do tonight.
std::string NextFeatureUnlessLost() {
  const StageInfo next = NextStage();
  return Stages().GetMaxFinishWave(next.ChapterNo, next.StageNo, StageType::Normal) ? "" : NextFeature();
}

std::string SureWish() {
  constexpr int Soon = 5;  // wishes
  if (!Unlocks().IsUseUnlock("gachaSystem")) return "";
  for (const std::string& key : Gacha().GetEnableDrawPool()) {
    const GachaPoolData& pool = Gacha().GetGachaPoolData(key);
    for (const GuaranteeRule& rule : Gacha().GetGachaPoolTypeData(pool.GetGachaBaseInfo().PoolType).GetShowRules())
      if (rule.count <= std::min(Soon, pool.DrawsLeft()))
        return Say("SureWish", std::max(rule.count, 1),
                   Localization::GetString(FormatText("Item.Tire.{0}", rule.tire)));
  }
  return "";
}

std::string TextOf(const Config::RewardBean& reward) {
  return FormatText("{0}<sprite name=\"{1}\"/>", reward.Count, reward.ItemId_Ref->ItemBaseType_Ref->ItemIcon);
}
std::string NextDream() {
  if (!Unlocks().IsUseUnlock("endlessSystem") || !Resources().GetRes(ResType::EndlessTicket)) return "";
  const int floor = Stages().GetDefaultEndlessLevel();
  const auto* row = Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId(GameMode::ENDLESS), floor);
  if (!row || row->FirstClear.empty() || Stages().IsEndlessFinish(floor)) return "";
  return Say("Dream", floor, TextOf(row->FirstClear.front()));
}
// All that the steps up to the next boss bring, since one alone brings little. Only a boss's step has a second reward.
std::string NextStair() {
  if (!Unlocks().IsUseUnlock("towerSystem") || !Resources().GetRes(ResType::TowerTicket)) return "";
  const int season = LeaderboardData::GetStageConfigSeasonId(GameMode::TOWER);
  int count = 0;
  for (int step = Stages().maxTowerEndlessFinishWaveV2 + 1;; step++) {
    const auto* row = Tables::TbTowerEndlessWaveReward.Get(season, step);
    if (!row || row->RewardList.empty()) return "";
    count += row->RewardList.front().Count;
    if (row->RewardList.size() < 2) continue;
    Config::RewardBean sum = row->RewardList.front();
    sum.Count = count;
    return Say("Stair", step, TextOf(sum));
  }
}

// The next boss of Hard. It carries what has hardly ever been found before.
std::string HardBoss() {
  for (const Config::StageData& row : Tables::TbStageData.DataList()) {
    const StageInfo stage{row.Chapter, row.Id, row.StageType};
    if (row.StageType != StageType::Hard || Stages().IsWon(stage)) continue;
    if (Stages().GetStageState(row.Chapter, row.Id, StageType::Hard) < StageState::Unlocked) return "";
    if (row.BossDropCount == 0) continue;
    return Say("HardBoss", Localization::GetString("StageType:Hard"), row.Chapter, row.Id,
               Localization::GetString("Item.Tire.Myth"));
  }
  return "";
}

// Coins pile up unnoticed: players may never look at what they buy.
std::string PocketMoney() {
  if (!Store.CountCoins || !Unlocks().IsUseUnlock("giftSystem")) return "";
  const bool isEnough = std::ranges::any_of(Tables::TbPackageChapter.DataList(), [](const Config::PackageChapter& row) {
    return Stages().IsWon(ReadStage(row.StageStart)) && !Purchases().IsPurchased(row.ProductId) &&
           static_cast<float>(Store.CountCoins()) >= row.ProductId_Ref->Price;
  });
  return isEnough ? Say("PocketMoney") : "";
}

std::string UnderTheBed() {
  const bool canEnter = Unlocks().IsUseUnlock("secretSystem") &&
                        EnergyData::GetCurrentEnergy() >= Tables::TbGameConfig->EnterSecretEnergy;
  return canEnter ? Say("Bed") : "";
}

// Another one each day, since players may never take up one of them.
std::string OneForTonight() {
  std::vector<std::string> all;
  for (const auto prospect : {HardBoss, NextDream, NextStair, PocketMoney, UnderTheBed})
    if (std::string text = prospect(); !text.empty()) all.push_back(std::move(text));
  return all.empty() ? "" : all[static_cast<size_t>(PlayerRecord().playDayCount) % all.size()];
}

// The first one that exists is shown.
constexpr std::string (*Prospects[])() = {TheGate, NextFeatureUnlessLost, SureWish, OneForTonight, NextFeature};
}  // namespace

std::string IslandHint() {
  const StageType chosen = Stages().CurStageType;
  std::string hint = WaitingPresents(chosen);
  if (hint.empty()) hint = chosen == StageType::Normal ? NextNormalStep() : NextHarderStep(chosen);
  for (const auto prospect : Prospects)
    if (const std::string text = prospect(); !text.empty())
      return hint.empty() ? text : hint + "<br><size=30>" + text + "</size>";
  return hint;
}
