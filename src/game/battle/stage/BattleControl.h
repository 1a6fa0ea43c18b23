#pragma once
// Runs one battle from its start to its result: the waves and their enemies, the actors on the field, the windows of
// each phase, and the end. The progress of the battle is in BattleRunData; what differs between the kinds of stage is
// up to its mode.
//
//   Prepare (build, then press start) -> InBattle (a wave) -> Prepare ... -> won, or lost at any time
#include "game/battle/entity/EntityLoader.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/stage/BattleModeLogicBase.h"
#include "game/battle/stage/WaveSpawner.h"

enum class StageType;
class BattleEntityPlaceHolder;
class LevelDesign;
struct BattleSnapshot;

class BattleControl : public IBattleControl {
 public:
  static inline Ref<BattleControl> Instance;  // the running battle; none on the island
  static Pooled<BattleControl> Create();

  // If a stage cannot be played (its scene or rows are missing), logs that and returns to the island.
  void OnEnter(const StageInfo& stage);
  void OnEnterSecret(const StageInfo& stage, int difficulty, int star);
  void OnUpdate(float elapsed);
  void OnLeave(bool isShutdown);

  // ---- The stage
  std::unique_ptr<BattleModeLogicBase> BattleModeLogic;
  StageType CurStageType{};
  Ref<LevelDesign> levelDesign;
  const Config::StagePreGeneration* StagePreGeneration = nullptr;  // buildings that stand from the beginning
  Ref<EntityLogic> EntityRoot;                                     // parent of moving build slots
  Vec3 CampBasePos;                                                // zero until its slot stands
  bool IsTutorial = false;                                         // guides the player through the first buildings
  bool IsStageGuide = false;                                       // the very first battle, in which a helper turns up

  // ---- Waves. BattleWaveStart begins one.
  void EndWave();
  bool HasEnemies() const;  // also those still to come in this wave
  int EnemyCount() const;   // on the field, or on their way to it
  int SpawningEnemyCount() const { return spawner.SpawningEnemyCount(); }
  // How many of each enemy the next wave will bring; during a wave, how many are not due yet.
  Landings NextWaveEnemyInfo() const { return spawner.NextWaveEnemyInfo(); }  // by landing place
  OrderedMap<std::string, int> ComingEnemies() const;
  float totalTime = 0;  // seconds of game time inside waves
  float GetCurrentWaveTime() const { return BattleStatusType == ::BattleStatusType::InBattle ? currentWaveTime : 0; }
  void SpawnEnemy(const std::string& actorName, Vec3 position) { spawner.SpawnEnemy(actorName, position); }
  float GetExpByEnemyId(const std::string& enemyId) const;  // for its defeat
  void HandleEnemyDeath(const std::string& enemyName, Vec3 position, bool isBoss) {
    BattleModeLogic->HandleEnemyDeath(enemyName, position, isBoss);
  }

  // ---- Actors on the field, by entity id
  using Actors = OrderedMap<int, Ref<EntityTargetable>>;
  const Actors& EnemyDicts() const { return enemyDicts; }
  const Actors& TowerDicts() const { return towerDicts; }
  void AddEnemyToDict(int entityId, EntityTargetable& enemy) { enemyDicts[entityId] = &enemy; }
  void RemoveEnemyFromDict(int entityId) { enemyDicts.Erase(entityId); }
  void AddBuildingToDict(int entityId, EntityTargetable& building);
  void RemoveBuildingFromDict(int entityId) { towerDicts.Erase(entityId); }
  EntityTargetable* GetClosetEnemy(Vec3 position, float radius) const;  // null when none is that near
  Ref<EntityTargetable> playerHero, baseCamp;
  static bool IsHero(const Collider& body);
  const Config::WeaponBaseInfo* GetHeroWeapon() const;  // its own, or that of an evening game; null without one

  void ChangeCanBuildStatus(BattleEntityPlaceHolder& slot, bool canBuild);
  bool IsAnyCanBuild() const;

  Pooled<IContractController> ContractController;
  Pooled<ILootController> LootController;

  // ---- The end. Only the first call counts.
  Task<> BattleWin();
  Task<> BattleLose();
  // The second half of BattleWin: shows the recorded win, up to its loot. Call it once. In the first battle it waits
  // until the helper has said good-bye.
  Task<> ShowWin();

  // Gives the player the loot, once: what was picked up and, unless a wave runs, what lies on the ground. Called when
  // the battle is decided and, for later finds, when the result is shown. If the game was closed in a battle, called at
  // the next start.
  struct Loot {
    std::vector<int> equipment;      // itemId of each new piece in the bag; of sweeps: ids of TbItemBaseInfo
    OrderedMap<int, int> resources;  // amount by item id
  };
  const Loot& TakeLoot();  // all of this battle

  // ---- Closing the game gives up the battle. Until it is left, regular calls of SaveSnapshot put into the profile
  // what the next start needs to settle that.
  void SaveSnapshot() const;
  static Pooled<BattleControl> FromSnapshot(const BattleSnapshot& snapshot);  // without its field
  void CountLoss();

  // ---- For actors
  EntityTargetable* Hero() override { return playerHero.Get(); }
  bool IsBattleFinish() override;
  void ShowDamageFloating(Vec3 position, DamageInfo& hit) override;
  void ShowOtherFloating(Vec3 position, DamageInfo& hit);
  // Marks on the screen how many of a kind will come from `place`, until HideIndicator removes all marks.
  void ShowIndicator(Node& place, const std::string& actorName, int count);
  void HideIndicator();
  void GiveGlobalAffixes(GameLogicEntity& entity) override;

  // ---- For developers
  void TestSpawnAllEnemyAndKill();
  void TestKillAllEnemy();

  void Clear() override;

 private:
  void Enter(const StageInfo& stage);
  void ShowField();
  void LogStart() const;

  void StartWave();
  void PrepareWave();
  void CalculateWaveInfo();
  Task<> DelayShowLevelStart();
  Task<> TriggerGuideChooseLater();
  Task<> ShowIndicator();  // for the next wave

  bool IsGatheringLoot() const;
  bool Finish(bool isWin);
  bool RecordWin();
  bool HasTowers() const;
  void CloseBattle();
  void CalculateBattleWinReward();
  void GameFinishCollect(bool isWin) const;
  void LogResult(bool isWin) const;

  StageInfo _stageInfo;
  int _difficulty = 0, _star = 0;  // of the secret realm
  bool isEntered = false;
  float currentWaveTime = 0;
  WaveSpawner spawner;
  Actors enemyDicts, towerDicts;
  OrderedMap<std::string, float> enemyExpDic;  // for the defeat of each kind in this wave
  Loot loot;
  OrderedMap<int, bool> placeHolderDict;  // by entity id of the slot: something can be built there now
  Ref<EntityLogic> floatingTextControl, indicatorControl;
};
