// How a battle ends: once, won or lost. The player's progress is recorded before any of it is shown, since the game may
// be closed at any moment. A step that fails is logged, and the way back to the island opens all the same.
#include <utility>

#include "base/Format.h"
#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/battle/entity/SlowMotion.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleGoals.h"
#include "game/common/CloudBackend.h"
#include "game/common/FirstStage.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowWaveTips.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/player/ServerConfig.h"
#include "game/player/StageData.h"
#include "game/player/UnfinishedBattleData.h"

// Of two ends in one frame the first counts.
bool BattleControl::Finish(bool isWin) {
  if (Run().IsBattleFinish) return false;
  Run().IsBattleFinish = true;
  Run().IsGameWin = isWin;
  return true;
}

Task<> BattleControl::BattleWin() {
  if (RecordWin()) co_await ShowWin();
}

bool BattleControl::RecordWin() {
  if (!Finish(true)) return false;
  if (IsStageGuide) _stageInfo = Stages().CurrentStageInfo = FirstStage;
  // Before the win is recorded: for a winner this lesson is no longer due.
  Guarded("FinishSmallStep", [] { Tutorial().FinishSmallStep("enterGame", "enterStage"); });
  Guarded("LogResult", [this] { LogResult(true); });
  Guarded("CalculateBattleWinReward", [this] { CalculateBattleWinReward(); });
  Guarded("GameWinDataCollect", BattleGoals::GameWinDataCollect);
  Guarded("GameFinishCollect", [this] { GameFinishCollect(true); });
  Guarded("OnBattleWin", [this] { BattleModeLogic->OnBattleWin(); });
  CloseBattle();
  return true;
}

Task<> BattleControl::ShowWin() {
  Audio::StopMusic(1);  // the fanfare would clash with its key
  {
    SlowMotion half(0.5f);
    co_await DelayReal(1);
  }
  if (playerHero) ShowEffectOnce("fx_once_airpaper", playerHero->FootPos(), nullptr);
  Audio::PlayInterface("sfx_ui_victory");
  ShowGameWinTip();
  co_await Delay(0.3);
  Windows::Show("UIGameWinCountdown");
}

Task<> BattleControl::BattleLose() {
  if (!Finish(false)) co_return;
  CountLoss();
  CloseBattle();
  Audio::StopMusic(1);
  ShowGameFailTip();
  Audio::PlayInterface("sfx_ui_fail");
  co_await Delay(0.5);
  {
    SlowMotion half(0.5f);
    co_await DelayReal(1);
  }
  co_await Delay(0.3);
  Windows::Show("UIGameoverPanel");
}

void BattleControl::CountLoss() {
  Guarded("LogResult", [this] { LogResult(false); });
  // Tower battles mostly end with a loss: one completed wave is enough to count as a win.
  if (CurStageType == StageType::Tower && Run().CurrentWave > 1)
    Guarded("GameWinDataCollect", BattleGoals::GameWinDataCollect);
  Guarded("GameFinishCollect", [this] { GameFinishCollect(false); });
  Guarded("OnBattleLose", [this] { BattleModeLogic->OnBattleLose(); });
}

void BattleControl::CloseBattle() {
  HideIndicator();
  Guarded("TakeLoot", [this] { TakeLoot(); });
  BattleFinish.Send();
  for (const char* window : {"UIBattleLevelStart", "UIExperienceBar", "UIBattleResPanel", "UICardChoose",
                             "UISkillCardChoose", "UIBuilderTrigger", "UIBuildinfo", "UIBaseWarning"})
    Windows::Close(window);
}

void BattleControl::CalculateBattleWinReward() {
  for (const Config::RewardBean& reward : BattleModeLogic->GetBattleWinRewards()) {
    const ItemType type = reward.ItemId_Ref->ItemBaseType_Ref->ItemType;
    if (type == ItemType::Res) Run().AddLootResId(reward.ItemId, reward.Count);
    if (type == ItemType::Equip)
      for (int i = 0; i < reward.Count; i++) Run().AddLootItemId(reward.ItemId);
  }
}

// What lies on the field comes to the hero by itself when a wave is over.
bool BattleControl::IsGatheringLoot() const {
  return LootController && BattleStatusType != ::BattleStatusType::InBattle;
}

const BattleControl::Loot& BattleControl::TakeLoot() {
  if (IsGatheringLoot()) LootController->FindAll();
  BagData& bag = Bag();
  std::vector<std::unique_ptr<ItemData>> equipment;
  for (const int item : std::exchange(Run().LootItemIdList, {}))
    Guarded("TakeLoot", [&] {  // one failed item must not cost the others
      if (auto made = bag.MakeEquipOnlyByItemId(item, ItemSource::Loot)) equipment.push_back(std::move(made));
    });
  for (const auto& made : equipment) loot.equipment.push_back(made->itemId);
  bag.SaveEquipsToBag(std::move(equipment));
  const OrderedMap<int, int> resources = std::exchange(Run().LootResDict, {});
  Resources().SaveResToBag(resources);
  for (const auto& [item, amount] : resources) loot.resources[item] += amount;
  SaveSnapshot();  // in the same write, so that nothing is given twice
  return loot;
}

// ---- The game is closed in a battle

void BattleControl::SaveSnapshot() const {
  if (!isEntered) return;
  const BattleRunData& run = Run();
  BattleSnapshot snapshot{.Stage = _stageInfo,
                          .Difficulty = _difficulty,
                          .Star = _star,
                          .IsDecided = run.IsBattleFinish,
                          .Wave = run.CurrentWave,
                          .HeroDeaths = run.HeroDeadCount,
                          .Enemies = run.TotalEnemies,
                          .Fallen = run.enemiesTotalKilled,
                          .HasTowers = HasTowers(),
                          .Seconds = totalTime - GetCurrentWaveTime(),
                          .Counted = Progress().TempData(),
                          .Equipment = run.LootItemIdList,
                          .Resources = run.LootResDict};
  if (IsGatheringLoot()) LootController->AddLying(snapshot.Equipment, snapshot.Resources);
  UnfinishedBattle().Set(std::move(snapshot));
  if (BattleModeLogic->CheckActivityDrop()) Activities().SaveData();  // how much of the day's limit it has used
}

Pooled<BattleControl> BattleControl::FromSnapshot(const BattleSnapshot& snapshot) {
  Pooled<BattleControl> battle = Create();
  battle->_stageInfo = snapshot.Stage;
  battle->CurStageType = snapshot.Stage.StageType;
  battle->_difficulty = snapshot.Difficulty;
  battle->_star = snapshot.Star;
  battle->totalTime = snapshot.Seconds;
  battle->BattleModeLogic = BattleModeLogicBase::CreateBattleModeLogic(battle->CurStageType);
  battle->BattleModeLogic->Initialize(battle.get(), snapshot.Stage, snapshot.Difficulty, snapshot.Star);
  BattleRunData& run = Run();
  run.IsBattleFinish = snapshot.IsDecided;
  run.CurrentWave = snapshot.Wave;
  run.HeroDeadCount = snapshot.HeroDeaths;
  run.TotalEnemies = snapshot.Enemies;
  run.enemiesTotalKilled = snapshot.Fallen;
  run.UpdateProgress();
  run.LootItemIdList = snapshot.Equipment;
  run.LootResDict = snapshot.Resources;
  Progress().BeginTempCollect();
  for (const auto& [condition, count] : snapshot.Counted) Progress().AddTempData(condition, count);
  return battle;
}

// A battle restored from a snapshot has no field.
bool BattleControl::HasTowers() const {
  return isEntered ? BattleGoals::HasTowers() : UnfinishedBattle().Battle && UnfinishedBattle().Battle->HasTowers;
}

// ---- Statistics

void BattleControl::GameFinishCollect(bool isWin) const {
  if (CurStageType != StageType::Tower) return;
  const int wave = Run().CurrentWave - isWin;  // a loss counts the wave in which it came
  Progress().SetMaxData(TaskConditionType::TowerStageClear, wave);
  Activities().UpdateMaxStageNo(GameMode::TOWER, wave);
  if (!HasTowers()) Progress().SetMaxData(TaskConditionType::NoTowerTowerStageClear, Run().CurrentWave - 1);
}

void BattleControl::LogResult(bool isWin) const {
  const char* result = isWin ? "Win" : "Lose";
  const int seconds = ToInt(totalTime);
  if (CurStageType == StageType::Tower) {
    LogEvent("TowerEnd", {{"wave", Run().CurrentWave - isWin}, {"time", isWin ? Json(totalTime) : Json(seconds)}});
  } else if (CurStageType == StageType::Endless) {
    const std::pair<const std::string, Json> how =
        isWin ? std::pair("time", Json(totalTime)) : std::pair("progress", Json(Run().totalProgress));
    LogEvent(std::string("Endless") + result, {{"floor", _stageInfo.ChapterNo}, how});
  } else if (CurStageType == StageType::Bonus) {
    LogEvent(std::string("Secret") + result,
             {{"stage", FormatText("{0}_{1}", _stageInfo.ChapterNo, _difficulty)}, {"star", _star}, {"time", seconds}});
  } else if (Run().IsActivity()) {
    LogEvent(std::string("Activity") + result, {{"activityType", EnumName(CurStageType)}, {"time", seconds}});
  } else {
    LogEvent(std::string("Battle") + result, {{"stage", _stageInfo.ToString()}, {"time", seconds}});
  }
}
