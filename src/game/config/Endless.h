#pragma once
// Endless floors, the tower, lucky wheel and season tasks.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Stage.h"
#include "game/config/Table.h"
#include "game/config/Wave.h"

namespace Config {
struct AffixBaseInfo;
struct EndlessPreGeneration;
struct EndlessStageType;
struct ItemDropPool;

struct EndlessStageInfo {
  int SeasonId = 0;            // endless season
  int Floor = 0;               // floor number
  std::string StageType;       // key of the floor's type in TbEndlessStageType
  std::string StageSceneName;  // scene loaded for the battle
  int DefaultGold = 0;         // gold at the start of the battle
  int PreGenBuilding = 0;      // key of the floor's pre-built buildings in TbEndlessPreGeneration
  std::vector<std::string> StageAffixs;
  std::vector<RewardBean> FirstClear;  // rewards granted once when the player claims the floor's first clear
  std::vector<int> TimeConfig;
  std::vector<RewardBean> TimeReward1;  // rewards of time task 1, granted when claimed
  std::vector<RewardBean> TimeReward2;  // rewards of time task 2
  std::vector<RewardBean> TimeReward3;  // rewards of time task 3
  int TotalTime = 0;                    // time limit of the run in seconds
  int TotalExp = 0;
  float HpTimes = 0;          // multiplier of enemy hit points for the whole run
  float DmgRatioTimes = 0;    // multiplier of enemy damage for the whole run
  int MaxEnemyCount = 0;      // most enemies alive at once
  float BornRadiusInner = 0;  // smallest distance of a spawn point from the hero
  float BornRadiusOuter = 0;  // largest distance of a spawn point from the hero
  float RecycleRadius = 0;
  std::vector<EnemySpawnerBean> Enemys;  // the run's enemies
  std::string EnvironmentPrefabName;     // name of the environment entity shown at the start of the battle
  float DeadRingStartTime = 0;           // seconds after the start at which the dead ring begins to shrink
  float DeaRingScaleTime = 0;            // seconds the ring takes to shrink from its largest to its smallest radius
  float DeadRingMaxRadius = 0;           // largest (starting) radius of the ring
  float DeadRingMinRadius = 0;           // smallest (final) radius of the ring
  float DeadRingHpRatio = 0;
  std::vector<std::string>
      ItemDropPool;                   // item drop pool names for the run's equipment drops, as StageData.ItemDropPool
  std::vector<int> ItemDropRankList;  // equipment ranks that the run's drops may take
  Vec2 EquipDropTimes;
  Vec2 ResDropTimes;      // range of the target number of resource drops, drawn and rounded the same way
  int BossDropCount = 0;  // number of equipment drops a boss leaves when it dies
  OrderedMap<int, int> BossDropRule;
  int BossResDropCount = 0;   // number of resource draws a boss's death makes
  float DropRatioTimes = 0;   // copied into the battle's run data, which does not use it further
  float DropNumberTimes = 0;  // factor on the amount of every resource drop, as StageData.DropNumberTimes
  float ExtraDropNumberTimes = 0;
  int TotalScore = 0;
  int ProgressScore = 0;  // points for progress
  int TimeScore = 0;      // points for speed, only for a finished run
  int SurvivalScore = 0;  // points for survival, only for a finished run
  const EndlessStageType* StageType_Ref = nullptr;
  const EndlessPreGeneration* PreGenBuilding_Ref = nullptr;
  std::vector<const AffixBaseInfo*> StageAffixs_Ref;
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  RECORD_HERE()
};

struct EndlessStageType {
  std::string StageType;            // type key
  std::string EndlessStageTypeKey;  // localisation key of a format text
  std::string BgColor;              // HTML colour text for the floor's button image in that list
  RECORD_HERE()
};

struct EndlessPreGeneration {
  int Id = 0;  // the table key
  std::vector<PreBuildingBean> PreData;
  RECORD_HERE()
};

struct EndlessLuckyWheel {
  int SeasonId = 0;   // id of the endless activity run
  int Id = 0;         // slot id
  RewardBean Reward;  // what the slot grants
  int Weight = 0;     // draw weight
  RECORD_HERE()
};

struct ActivityTask {
  std::string Mode;
  ::TaskType TaskType{};                // daily tasks (Daily) are refreshed every day
  int TaskId = 0;                       // task id within its mode and type
  std::string TaskName;                 // localisation key of a format text whose "{0}" takes ConditionParam
  ::TaskConditionType ConditionType{};  // the progress kind that advances the task
  int ConditionParam = 0;               // target amount
  RewardBean Rewards;                   // reward granted when the task is collected
  RECORD_HERE()
};

struct TowerEndlessWaveReward {
  int SeasonId = 0;                       // tower season
  int Wave = 0;                           // tower wave (floor) the row applies to
  std::vector<RewardBean> RewardList;     // rewards for reaching this wave
  std::vector<std::string> ItemDropPool;  // item drop pool names for the wave's equipment drops
  std::vector<int> ItemDropRankList;      // equipment ranks that the wave's drops may take
  Vec2 EquipDropTimes;
  Vec2 ResDropTimes;      // range of the target number of resource drops in this wave
  int BossDropCount = 0;  // number of equipment drops a boss leaves
  OrderedMap<int, int> BossDropRule;
  int BossResDropCount = 0;   // number of resource draws a boss's death makes
  float DropRatioTimes = 0;   // copied into the battle's run data, which does not use it further
  float DropNumberTimes = 0;  // factor on the amount of every resource drop in this wave
  Vec2 ExtraResDropTimes;
  float ExtraDropNumberTimes = 0;
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::EndlessLuckyWheel::SeasonId, &Config::EndlessLuckyWheel::Id> TbEndlessLuckyWheel;
extern MultiKeyTable<&Config::EndlessStageInfo::SeasonId, &Config::EndlessStageInfo::Floor> TbEndlessStageInfo;
extern MultiKeyTable<&Config::TowerEndlessWaveReward::SeasonId, &Config::TowerEndlessWaveReward::Wave>
    TbTowerEndlessWaveReward;
extern MultiKeyTable<&Config::ActivityTask::Mode, &Config::ActivityTask::TaskType, &Config::ActivityTask::TaskId>
    TbActivityTask;
extern MapTable<&Config::EndlessPreGeneration::Id> TbEndlessPreGeneration;
extern MapTable<&Config::EndlessStageType::StageType> TbEndlessStageType;
}  // namespace Tables
