#pragma once
// Sleepwalk: no waves and no building. A set number of enemies spawns around the hero, up to a limit at once, and all
// must be defeated before the time is up. Two contracts are chosen first.
#include <deque>
#include <optional>

#include "game/battle/stage/BattleModeLogicBase.h"
#include "game/config/Endless.h"

ENUM(EndlessFailReason, None, PlayerDeath, TimeLimit)

class EndlessBattleLogic : public BattleModeLogicBase {
 public:
  float GetMaxStageTime() const { return static_cast<float>(floor->TotalTime); }  // seconds
  float GetTotalExpValue() const { return static_cast<float>(floor->TotalExp); }  // of all enemies
  EndlessFailReason GetFailReasonEnum() const { return failReason; }
  void AdjustSpawnInterval(int alive);                     // enemies come slower when the field is fuller
  void SpawnEnemy(const Config::EnemySpawnerBean& entry);  // all of them, around one place near the hero

  void InitializeRunData() override;
  void InitializeStageDropRate() override {}
  void CheckWaveEnd() override;
  void Tick(float elapsed) override;
  bool IsFailed() const override { return failReason != EndlessFailReason::None; }
  std::string GetFailReason() const override;
  float CalcHpRatio() const override { return floor->HpTimes; }
  float CalcDmgRatio() const override { return floor->DmgRatioTimes; }
  float GetWaveExp() const override { return GetTotalExpValue(); }
  float GetExpByEnemyId(const std::string& enemyId) const override { return enemyExpDic.Get(enemyId); }
  const std::vector<Config::PreBuildingBean>* PreBuilding() const override;
  Task<> OnBattleWin() override;
  Task<> OnBattleLose() override;

 private:
  void SetRunData();
  Task<> OfferContract(float delay);
  void ContractChosen();

  void UpdateEnemySpawn(float elapsed);
  void UpdateEnemyTeleport(float elapsed);
  void SpawnEnemyAtSingle(const std::string& name, Vec3 position);
  // None without a hero.
  std::optional<Vec3> GetDynamicSpawnPosition() const;  // for an enemy that enters
  std::optional<Vec3> GetRandomSpawnPosition() const;   // for a group, or one that is moved; none without ground, too
  std::optional<Vec3> BetweenRadii(Vec3 hero, float reach) const;

  void Finish(bool isFinish, float time, float progress);

  const Config::EndlessStageInfo* floor = nullptr;
  std::deque<std::string> pendingEnemyIds;  // still to spawn, in order
  OrderedMap<std::string, float> enemyExpDic;
  float enemySpawnInterval = 0, enemySpawnTimer = 0, teleportCheckTimer = 0;  // seconds
  int contractChooseCount = 0;
  EndlessFailReason failReason = EndlessFailReason::None;
};
