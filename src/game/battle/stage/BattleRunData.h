#pragma once
// The progress of one battle: wave, gold, the levels of camp and hero, changes by relics and skills to prices and
// cards, and the loot. It is created on first use and dropped when battle or hub is left, so that every battle begins
// with the numbers below. Sweeps of stages that were won before use its drop plan on the island.
#include <any>
#include <optional>

#include "game/battle/entity/EntityLogicTag.h"
#include "game/battle/stage/DropPlan.h"
#include "game/battle/stage/HandRules.h"
#include "game/common/Singleton.h"
#include "game/common/StageInfo.h"
#include "game/config/Affix.h"

class Label;

// A skill that gives its affixes to all entities that match a query, also to those shown later.
class IGlobalSkill {
 public:
  virtual const EntityQuery& GetEntityQuery() const = 0;
  virtual std::vector<std::string> GetRelateAffixResNames() const = 0;
  virtual std::vector<float> GetCustomValueList() const = 0;

 protected:
  ~IGlobalSkill() = default;
};

// What each defeat is worth if all these enemies (numbers by name) bring `total` together: shares by their weights.
OrderedMap<std::string, float> ShareExperience(int total, const OrderedMap<std::string, int>& enemies);

class BattleRunData : public Singleton<BattleRunData> {
 public:
  static void ClearData() {
    if (IsValid()) Instance().Release();
  }

  static constexpr char FeatureName_ContractSystem[] = "contractSystem";  // in TbUnlockConfig

  // ---- Stage and waves, filled by the mode
  ::StageInfo StageInfo;
  const Config::WaveInfo* WaveInfo = nullptr;
  const Config::WaveDetailData* WaveDetailData = nullptr;
  int CurrentWave = 1;  // from 1; TotalWave + 1 after the last
  int TotalWave = 1;
  void SetWaveInfo(const Config::WaveInfo* info, const Config::WaveDetailData* details);
  const Config::WaveBean* GetWaveInfo(int wave) const;    // null when there is no such wave
  const Config::WaveDetail* GetWaveData(int wave) const;  // its enemies, or null
  bool IsActivity() const;

  bool IsBattleFinish = false, IsGameWin = false;

  // ---- Enemies: added to 1 as a factor of their health and attack
  float HpTimes = 0, DmgRatioTimes = 0;  // of the stage
  float CalcHpRatio() const;
  float CalcDmgRatio() const;

  // ---- Camp
  int MaxCampLevel = 0;
  int CurrentCampLevel = 0;  // 0 until it is built
  void AddCampLevel();
  void SetCampLevel(int level);  // for a camp that stands from the beginning

  // ---- Gold
  int Gold = 0;
  bool UseGold(int cost);
  void GiveBack(int cost);  // refunds a cancelled purchase
  void AddGold(int amount);
  void CheckPriceColor(Label& text, int cost, Color enough, Color tooMuch) const;
  float BuildingUpgradeCostDiscount = 1;
  bool IsFreeUpgradeBuilding = false;  // all but the camp

  // ---- Cards
  HandRules hands;
  std::vector<int> choosedContractCardList;  // contracts taken, in their order

  // ---- Set by skills for others
  float StageTrapCoolDownReduce = 0;  // the share of recharge time that stage traps save
  float StageTrapAtkTimes = 0;
  OrderedMap<std::string, std::any> AffixEffectData;  // each skill has keys of its own
  struct {
    float radiusRatio = 0;
    int targetCount = 0;
  } CommandData;
  std::vector<const Config::AffixBean*> UnmannedAffixBeanList;  // for buildings while the hero is dead

  template <class T>
  void AddGlobalSkill(T& skill) {
    globalSkills.push_back({&skill, &skill});
  }
  void RemoveGlobalSkill(const IGlobalSkill& skill);  // one entry, if it was added several times
  struct GlobalSkill {
    Ref<Component> life;
    const IGlobalSkill* skill;
  };
  std::vector<GlobalSkill> GetGlobalSkillByTag(const EntityLogicTag& tag) const;  // those that match it, as added
  void GiveGlobalAffixes(GameLogicEntity& entity) const;

  // ---- Hero
  int CurrentHeroLevel = 1;
  float HeroExp = 0;
  float NeedExp = 0;  // for the next level; NoMoreLevels at the last one
  static constexpr float NoMoreLevels = -1;
  void InitHeroLevel();
  void AddHeroExp(float amount);
  void LoseExpByDead();  // keeps the level
  // 1 at the last level. Sleepwalk begins with NeedExp 0, so that its first experience brings a level.
  float ExpRatio() const { return NeedExp > 0 ? HeroExp / NeedExp : NeedExp < 0 ? 1 : 0; }
  int HeroDeadCount = 0;
  std::vector<std::string> stageAffixes;                    // the stage's affixes for the hero
  const OrderedMap<int, std::string>& GetAllTalentAffix();  // by talent

  // ---- Defeated enemies and their drops
  DropPlan drops;
  // Spread the targets of `drops` over all enemies of the stage, those of the present wave, or these.
  void InitStageDropRate();
  void InitWaveDropRate();
  void InitEnemiesDropRate(const std::vector<Config::EnemySpawnerBean>& enemies);
  int TotalEnemies = 0, enemiesTotalKilled = 0;     // of the stage
  int TotalWaveEnemies = 0, WaveEnemiesKilled = 0;  // of the present wave
  float totalProgress = 0, WaveKillProgress = 0;    // 0 to 1: the shares that had fallen with the last normal enemy
  void UpdateProgress();                            // from these counts
  void HandleBossDeath(const std::string& enemyName, Vec3 position);
  void HandleNormalEnemyDeath(const std::string& enemyName, Vec3 position);
  DropPlan::Drops CountBoss(const std::string& enemyName);  // the same, but returns the drops
  DropPlan::Drops CountNormalEnemy(const std::string& enemyName);
  void ResetDropStats();  // before a sweep; also forgets the drop plan

  // ---- Loot that was picked up
  std::vector<int> LootItemIdList;   // one entry for each piece
  OrderedMap<int, int> LootResDict;  // amount by item id
  void AddLootItemId(int itemId);
  void AddLootResId(int itemId, int amount);
  void AddLootRes(int itemId, int amount) { LootResDict[itemId] += amount; }  // without LootResItemEvent

  void TestSave();  // for developers: gold, experience, and two entries in AffixEffectData

 private:
  void HeroLevelUpCheck();
  float WaveDropTimes() const;

  std::vector<GlobalSkill> globalSkills;
  std::optional<OrderedMap<int, std::string>> allTalentAffix;
};

inline BattleRunData& Run() { return BattleRunData::Instance(); }  // of the battle that runs
