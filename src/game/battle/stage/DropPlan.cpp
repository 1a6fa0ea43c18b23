#include "game/battle/stage/DropPlan.h"

#include <algorithm>

#include "base/Random.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"

// ---- The plan

void DropPlan::Enemies::Add(const Config::WaveDetail& wave) {
  for (const Config::SpawnOnceBean& group : wave.WaveData) Add(group.Enemys);
}

void DropPlan::Enemies::Add(const std::vector<Config::EnemySpawnerBean>& group) {
  for (const auto& [name, number, row] : group) {
    count += number;
    const Config::EnemyExpWeight* enemy = Tables::TbEnemyExpWeight.GetOrDefault(name);
    if (enemy && enemy->IsBoss) continue;
    normalCount += number;
    const auto times = static_cast<float>(number);
    extra += BASE_EXTRA_DROP_RATE * times;
    if (!enemy) continue;  // it drops nothing
    equipment += enemy->EquipDropRate * times;
    for (const Config::ResDropBean& drop : enemy->ResDropList) resources += drop.Ratio * times;
  }
}

static float Factor(int target, float expected) {
  return target > 0 && expected > 0 ? static_cast<float>(target) / expected : 1;
}

void DropPlan::CalculateDrop(const Enemies& enemies) {
  totalNormalEnemies = enemies.normalCount;
  equipDropRateTimesAdpter = Factor(targetDrops, enemies.equipment);
  resDropRateTimesAdpter = Factor(expResDropCount, enemies.resources);
  extraResDropRateTimesAdpter = Factor(extraExpResDropCount, enemies.extra);
  BossDropRuleWeightedList.Clear();
  for (const auto& [rarePieces, weight] : bossDropRule) BossDropRuleWeightedList.Add({weight, rarePieces});
}

// ---- Deaths

// The enemy is counted before its drops are rolled: so the last planned normal enemy never drops anything.
DropPlan::Drops DropPlan::CountNormalEnemy(const std::string& enemyName, float ofWave) {
  enemiesNormalKilled++;
  Drops drops;
  if (const int itemId = CalcNormalDropEquipId(enemyName)) drops.equipment = {itemId};
  drops.resources = CalcDropResItemId(enemyName, ofWave);
  normalProgress = ShareOf(enemiesNormalKilled, totalNormalEnemies);
  return drops;
}

DropPlan::Drops DropPlan::CountBoss(const std::string& enemyName, float ofWave) {
  enemiesBossKilled++;
  Drops drops{.equipment = CalcBossDropEquipIds()};
  for (int i = 0; i < bossDropResCount; i++)
    for (const ResCountBean& drop : CalcDropResItemId(enemyName, ofWave)) drops.resources.push_back(drop);
  return drops;
}

std::vector<int> DropPlan::CalcBossDropEquipIds() {
  const int rarePieces = BossDropRuleWeightedList.GetRandomItem();
  std::vector<int> itemIds;
  for (int i = 0; i < std::max(rarePieces, bossDropCount); i++) {
    const auto& pools = Util::Random.RandomRoll(upDropRate) ? upDropPool : normalDropPool;
    const auto& tiers = i < rarePieces ? BagData::RareTireList : BagData::AllTireList;
    itemIds.push_back(BagData::ChooseEquipByDropPoolList(pools, ItemDropRankList, tiers));
  }
  return itemIds;
}

static const Config::EnemyExpWeight* FindWeight(const std::string& enemyName) {
  const Config::EnemyExpWeight* enemy = Tables::TbEnemyExpWeight.GetOrDefault(enemyName);
  if (!enemy) Log::Error("找不到敌人[{}]的掉落权重信息", enemyName);
  return enemy;
}

int DropPlan::CalcNormalDropEquipId(const std::string& enemyName) {
  if (EquipDropCount >= targetDrops || remainingNormalEnemies() <= 0) return 0;
  const Config::EnemyExpWeight* enemy = FindWeight(enemyName);
  if (!enemy) return 0;
  const float chance = CalculateAdjustedProbability(enemy->EquipDropRate * equipDropRateTimesAdpter);
  if (!Util::Random.RandomRoll(chance)) return 0;
  const int itemId = BagData::ChooseEquipByDropPoolList(normalDropPool, ItemDropRankList,
                                                        hasAllTires ? BagData::AllTireList : BagData::NormalTireList);
  if (itemId) EquipDropCount++;
  return itemId;
}

// Behind the plan the chance rises, ahead it falls; near the end it is 1 if as many drops as enemies are left.
float DropPlan::CalculateAdjustedProbability(float baseProbability) const {
  const int remaining = remainingNormalEnemies(), missing = targetDrops - EquipDropCount;
  const float progress = 1 - ShareOf(remaining, totalNormalEnemies);
  float factor = 1 - 1.5f * (ShareOf(EquipDropCount, targetDrops) - progress);
  if (progress > 0.8f) {
    if (remaining == missing) return 1;
    if (remaining < missing) factor *= 3;
  }
  return std::clamp(std::clamp(factor, 0.1f, 3.f) * baseProbability, 0.01f, 0.99f);
}

int RollDropAmount(const Config::ResMap& res, float ofWave, float ofStage, int times) {
  const auto base = static_cast<float>(Util::EngineRandom.Range(res.MinDropCount, res.MaxDropCount + 1) * times);
  const float ratio = res.DropNumberTimesRatio;
  return RoundHalfEven((ofWave * ratio + 1) * ((ofStage * ratio + 1) * base));
}

std::vector<ResCountBean> DropPlan::CalcDropResItemId(const std::string& enemyName, float ofWave) {
  std::vector<ResCountBean> drops;
  const Config::EnemyExpWeight* enemy = FindWeight(enemyName);
  if (!enemy || (!enemy->IsBoss && remainingNormalEnemies() <= 0)) return drops;
  for (const Config::ResDropBean& drop : enemy->ResDropList) {
    if (ResDropCount >= expResDropCount) break;
    if (!Util::Random.RandomRoll(drop.Ratio * resDropRateTimesAdpter)) continue;
    const Config::ResMap* res = Tables::TbResMap.GetOrDefault(drop.ResType);
    if (!res) {
      Log::Error("找不到资源类型[{}]的配置", EnumName(drop.ResType));
      continue;
    }
    drops.push_back({drop.ResType, RollDropAmount(*res, ofWave, DropNumberTimes)});
  }
  if (!enemy->IsBoss && !drops.empty()) ResDropCount++;
  return drops;
}

void DropPlan::ResetWaveDropStats() {
  EquipDropCount = ResDropCount = enemiesNormalKilled = enemiesBossKilled = 0;
  normalProgress = 0;
}
