#include "game/battle/stage/SweepDrops.h"

#include <algorithm>

#include "base/Random.h"
#include "game/battle/stage/TowerBattleLogic.h"
#include "game/config/Actor.h"
#include "game/config/Endless.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/StageType.h"
#include "game/player/ActivityData.h"
#include "game/player/ServerConfig.h"

namespace {
using Loot = BattleControl::Loot;

void Add(const DropPlan::Drops& drops, Loot& loot) {
  for (const int itemId : drops.equipment)
    if (itemId) loot.equipment.push_back(itemId);
  for (const auto& [type, amount] : drops.resources) loot.resources[Tables::TbResMap.Get(type).Id] += amount;
}

// The coins of the running tower season: one roll for each defeated enemy, one amount for the wave.
void AddTowerCoins(const BattleModeLogicBase& tower, Loot& loot) {
  ActivityData& activities = Activities();
  const Config::ActivityInfo* period = activities.GetCurrentActivityInfo(GameMode::TOWER);
  ActivityRuntimeInfo* runtime = activities.GetCurrentRuntimeInfo(GameMode::TOWER);
  if (!period || !runtime || !activities.IsActivityEnable(GameMode::TOWER)) return;
  int hits = 0;
  for (int i = Run().drops.enemiesNormalKilled + Run().drops.enemiesBossKilled; i > 0; i--)
    hits += Util::Random.RandomRoll(tower.ActivityDropRate(*period));
  if (!hits) return;
  const Config::TowerEndlessWaveReward* wave = TowerBattleLogic::WaveRow();
  const Config::ResMap& coin = Tables::TbResMap.Get(ResType::TowerExchangeCoin);
  const int amount = std::max(1, RollDropAmount(coin, wave ? wave->ExtraDropNumberTimes : 1, 0, hits));
  const bool isDouble = activities.HasVipFeature(GameMode::TOWER, "double_TowerFallingRate");
  const int limit = tower.ActivityDropLimit(*period, isDouble);
  for (int i = 0; i < (isDouble ? 2 : 1); i++) {
    const int granted = limit > 0 ? std::min(amount, limit - runtime->dailyDropResCount) : amount;
    if (granted <= 0) return;
    loot.resources[coin.Id] += granted;
    runtime->AddDailyDropResCount(granted);
  }
}

void Thin(Loot& loot, float ratio) {
  std::erase_if(loot.equipment, [&](int) { return Util::EngineRandom.Float() > ratio; });
  for (const auto& [id, amount] : std::exchange(loot.resources, {}))
    if (const int left = RoundHalfEven(static_cast<float>(amount) * ratio); left > 0) loot.resources[id] = left;
}
}  // namespace

void SweepDrops::KillAll(const Config::WaveDetail& wave, Loot& loot) {
  for (const Config::SpawnOnceBean& group : wave.WaveData)
    for (const auto& [name, count, row] : group.Enemys)
      for (int i = 0; i < count; i++)
        Add(Tables::TbEnemyExpWeight.Get(name).IsBoss ? Run().CountBoss(name) : Run().CountNormalEnemy(name), loot);
}

std::unique_ptr<BattleModeLogicBase> SweepDrops::Begin(const StageInfo& stage, int difficulty, int star) {
  Run().ResetDropStats();
  Run().CurrentWave = 1;
  auto mode = BattleModeLogicBase::CreateBattleModeLogic(stage.StageType);
  mode->Initialize(nullptr, stage, difficulty, star);
  mode->InitializeRunData();
  return mode;
}

Loot SecretRealmSweepDropLogic::SweepDrop(int chapter, int difficulty, int star) {
  SweepDrops::Begin({chapter, difficulty, StageType::Bonus}, difficulty, star);
  Loot loot;
  for (const Config::WaveDetail& wave : Run().WaveDetailData->Wave) SweepDrops::KillAll(wave, loot);
  return loot;
}

Loot TowerSweepDropLogic::SweepDrop(int targetLevel, float rewardRatio) {
  targetLevel = std::min(targetLevel, TowerBattleLogic::GetMaxSweepLevel());
  Loot loot;
  if (targetLevel <= 0) return loot;
  if (!StageRow(TowerStage)) throw KeyNotFound("塔模式扫荡：无法获取关卡数据");  // before the price is taken
  const auto mode = SweepDrops::Begin(TowerStage, 0, 0);
  for (int& wave = Run().CurrentWave; wave <= targetLevel; wave++) {
    mode->OnWaveStart();
    if (const Config::WaveDetail* enemies = Run().GetWaveData(wave)) SweepDrops::KillAll(*enemies, loot);
    AddTowerCoins(*mode, loot);
  }
  if (rewardRatio != 1) Thin(loot, rewardRatio);
  return loot;
}
