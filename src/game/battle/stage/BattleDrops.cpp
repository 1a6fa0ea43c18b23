// The drop plan: every enemy has a chance of its own; the plan scales these chances so that all of them together meet
// the stage's target. Rolls for equipment are also steered by how far the stage has come.
#include <algorithm>

#include "base/Random.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/config/Actor.h"
#include "game/player/BagData.h"

// What all enemies of the plan would give by their own chances.
struct BattleRunData::Plan {
  int enemies = 0, normalEnemies = 0;
  float resources = 0, equipment = 0, extra = 0;

  void Add(const Config::WaveDetail& wave) {
    for (const Config::SpawnOnceBean& group : wave.WaveData) Add(group.Enemys);
  }
  void Add(const std::vector<Config::EnemySpawnerBean>& group) {
    for (const auto& [name, count, row] : group) Add(name, count);
  }

 private:
  void Add(const std::string& enemyName, int count) {
    enemies += count;
    const Config::EnemyExpWeight* enemy = Tables::TbEnemyExpWeight.GetOrDefault(enemyName);
    if (enemy && enemy->IsBoss) return;
    normalEnemies += count;
    const auto number = static_cast<float>(count);
    extra += ExtraDropRate * number;
    if (!enemy) return;  // it drops nothing
    equipment += enemy->EquipDropRate * number;
    for (const Config::ResDropBean& drop : enemy->ResDropList) resources += drop.Ratio * number;
  }
};

void BattleRunData::InitStageDropRate() {
  if (!WaveDetailData) return;
  Plan plan;
  for (const Config::WaveDetail& wave : WaveDetailData->Wave) plan.Add(wave);
  TotalEnemies = plan.enemies;
  CalculateDrop(plan);
}

void BattleRunData::InitWaveDropRate() {
  if (!WaveDetailData || CurrentWave > static_cast<int>(WaveDetailData->Wave.size())) return;
  Plan plan;
  plan.Add(WaveDetailData->Wave[static_cast<size_t>(CurrentWave - 1)]);
  CalculateDrop(plan);
}

void BattleRunData::InitEnemiesDropRate(const std::vector<Config::EnemySpawnerBean>& enemies) {
  Plan plan;
  plan.Add(enemies);
  TotalEnemies = plan.enemies;
  CalculateDrop(plan);
}

static float Factor(int target, float expected) {
  return target > 0 && expected > 0 ? static_cast<float>(target) / expected : 1;
}

void BattleRunData::CalculateDrop(const Plan& plan) {
  totalNormalEnemies = plan.normalEnemies;
  equipDropRateTimesAdpter = Factor(targetDrops, plan.equipment);
  resDropRateTimesAdpter = Factor(expResDropCount, plan.resources);
  extraResDropRateTimesAdpter = Factor(extraExpResDropCount, plan.extra);
  bossDropRuleWeightedList.Clear();
  for (const auto& [rarePieces, weight] : bossDropRule) bossDropRuleWeightedList.Add({weight, rarePieces});
}

// ---- Deaths

static float Share(int part, int whole) { return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0; }

// Before its drops are rolled: so the last planned normal enemy never drops anything.
void BattleRunData::CountKill(bool isBoss) {
  WaveEnemiesKilled++;
  enemiesTotalKilled++;
  (isBoss ? enemiesBossKilled : enemiesNormalKilled)++;
}

BattleRunData::Drops BattleRunData::CountNormalEnemy(const std::string& enemyName) {
  CountKill(false);
  Drops drops;
  if (const int itemId = CalcNormalDropEquipId(enemyName)) drops.equipment = {itemId};
  drops.resources = CalcDropResItemId(enemyName);
  normalProgress = Share(enemiesNormalKilled, totalNormalEnemies);
  totalProgress = Share(enemiesTotalKilled, TotalEnemies);
  WaveKillProgress = Share(WaveEnemiesKilled, TotalWaveEnemies);
  return drops;
}

BattleRunData::Drops BattleRunData::CountBoss(const std::string& enemyName) {
  CountKill(true);
  Drops drops{.equipment = CalcBossDropEquipIds()};
  for (int i = 0; i < bossDropResCount; i++)
    for (const ResCountBean& drop : CalcDropResItemId(enemyName)) drops.resources.push_back(drop);
  return drops;
}

static void Leave(const BattleRunData::Drops& drops, Vec3 position) {
  for (const int itemId : drops.equipment) DropLootEquip(itemId, position);
  for (const auto& [type, amount] : drops.resources) DropLootRes(type, amount, position);
}
void BattleRunData::HandleNormalEnemyDeath(const std::string& enemyName, Vec3 position) {
  Leave(CountNormalEnemy(enemyName), position);
}
void BattleRunData::HandleBossDeath(const std::string& enemyName, Vec3 position) {
  Leave(CountBoss(enemyName), position);
}

std::vector<int> BattleRunData::CalcBossDropEquipIds() {
  const int rarePieces = bossDropRuleWeightedList.GetRandomItem();
  std::vector<int> itemIds;
  for (int i = 0; i < std::max(rarePieces, bossDropCount); i++) {
    const auto& pools = Rolls.Chance(upDropRate) ? upDropPool : normalDropPool;
    const auto& tiers = i < rarePieces ? BagData::RareTireList : BagData::AllTireList;
    itemIds.push_back(BagData::ChooseEquipByDropPoolList(pools, ItemDropRankList, tiers));
  }
  std::erase(itemIds, 0);  // nothing fitted
  return itemIds;
}

static const Config::EnemyExpWeight* FindWeight(const std::string& enemyName) {
  const Config::EnemyExpWeight* enemy = Tables::TbEnemyExpWeight.GetOrDefault(enemyName);
  if (!enemy) Log::Error("找不到敌人[{}]的掉落权重信息", enemyName);
  return enemy;
}

int BattleRunData::CalcNormalDropEquipId(const std::string& enemyName) {
  if (EquipDropCount >= targetDrops || remainingNormalEnemies() <= 0) return 0;
  const Config::EnemyExpWeight* enemy = FindWeight(enemyName);
  if (!enemy) return 0;
  const float chance = CalculateAdjustedProbability(enemy->EquipDropRate * equipDropRateTimesAdpter);
  if (!Rolls.Chance(chance)) return 0;
  const bool isEndless = StageInfo.StageType == StageType::Endless;
  const int itemId = BagData::ChooseEquipByDropPoolList(normalDropPool, ItemDropRankList,
                                                        isEndless ? BagData::AllTireList : BagData::NormalTireList);
  if (itemId) EquipDropCount++;
  return itemId;
}

// Behind the plan the chance rises, ahead it falls; near the end it is 1 if as many drops as enemies are left.
float BattleRunData::CalculateAdjustedProbability(float baseProbability) const {
  const int remaining = remainingNormalEnemies(), missing = targetDrops - EquipDropCount;
  const float progress = 1 - Share(remaining, totalNormalEnemies);
  float factor = 1 - 1.5f * (Share(EquipDropCount, targetDrops) - progress);
  if (progress > 0.8f) {
    if (remaining == missing) return 1;
    if (remaining < missing) factor *= 3;
  }
  return std::clamp(std::clamp(factor, 0.1f, 3.f) * baseProbability, 0.01f, 0.99f);
}

int RollDropAmount(const Config::ResMap& res, float ofWave, float ofStage, int times) {
  const auto base = static_cast<float>(Scatter.Int(res.MinDropCount, res.MaxDropCount + 1) * times);
  const float ratio = res.DropNumberTimesRatio;
  return RoundHalfEven((ofWave * ratio + 1) * ((ofStage * ratio + 1) * base));
}

std::vector<ResCountBean> BattleRunData::CalcDropResItemId(const std::string& enemyName) {
  std::vector<ResCountBean> drops;
  const Config::EnemyExpWeight* enemy = FindWeight(enemyName);
  if (!enemy || (!enemy->IsBoss && remainingNormalEnemies() <= 0)) return drops;
  const Config::WaveBean* wave = GetWaveBean(CurrentWave);
  const float waveTimes = wave ? wave->WaveDropNumberTimes : 0;
  for (const Config::ResDropBean& drop : enemy->ResDropList) {
    if (ResDropCount >= expResDropCount) break;
    if (!Rolls.Chance(drop.Ratio * resDropRateTimesAdpter)) continue;
    const Config::ResMap* res = Tables::TbResMap.GetOrDefault(drop.ResType);
    if (!res) {
      Log::Error("找不到资源类型[{}]的配置", EnumName(drop.ResType));
      continue;
    }
    drops.push_back({drop.ResType, RollDropAmount(*res, waveTimes, DropNumberTimes)});
  }
  if (!enemy->IsBoss && !drops.empty()) ResDropCount++;
  return drops;
}

// ---- Loot

void BattleRunData::AddLootItemId(int itemId) {
  LootItemIdList.push_back(itemId);
  LootEquipItemEvent.Send();
}

void BattleRunData::AddLootResId(int itemId, int amount) {
  LootResDict[itemId] += amount;
  LootResItemEvent.Send();
}

void BattleRunData::ResetDropStats() {
  ResetWaveDropStats();
  HeroDeadCount = enemiesTotalKilled = 0;
  totalProgress = 0;
}

void BattleRunData::ResetWaveDropStats() {
  EquipDropCount = ResDropCount = enemiesNormalKilled = enemiesBossKilled = TotalWaveEnemies = WaveEnemiesKilled = 0;
  WaveKillProgress = normalProgress = 0;
}
