#pragma once
// Endless floors, the tower, lucky wheel and season tasks.
#include "game/config/Item.h"
#include "game/config/Stage.h"
#include "game/config/Table.h"
#include "game/config/Wave.h"

enum class StageType;
enum class TaskConditionType;
enum class TaskType;

namespace Config {
struct AffixBaseInfo;
struct EndlessPreGeneration;
struct EndlessStageType;
struct ItemDropPool;

struct EndlessStageInfo {
  int SeasonId = 0;  // 0 in all seasons
  int Floor = 0;
  std::string StageType;
  std::string StageSceneName;
  int DefaultGold = 0;
  int PreGenBuilding = 0;
  std::vector<std::string> StageAffixs;
  std::vector<RewardBean> FirstClear;  // once
  std::vector<int> TimeConfig;         // seconds, one for each of the rewards below
  std::vector<RewardBean> TimeReward1;
  std::vector<RewardBean> TimeReward2;
  std::vector<RewardBean> TimeReward3;
  int TotalTime = 0;  // seconds; then the run is lost
  int TotalExp = 0;   // of all enemies together
  float HpTimes = 0;
  float DmgRatioTimes = 0;
  int MaxEnemyCount = 0;      // at once
  float BornRadiusInner = 0;  // metres from the hero
  float BornRadiusOuter = 0;
  float RecycleRadius = 0;  // enemies farther from the hero than this are moved near it
  std::vector<EnemySpawnerBean> Enemys;
  std::string EnvironmentPrefabName;  // an object that stands there
  float DeadRingStartTime = 0;        // seconds until the light begins to shrink
  float DeaRingScaleTime = 0;         // seconds that it takes
  float DeadRingMaxRadius = 0;        // metres
  float DeadRingMinRadius = 0;
  Unread<float> DeadRingHpRatio;
  std::vector<std::string> ItemDropPool;  // as in StageData, like all drops below
  std::vector<int> ItemDropRankList;
  Vec2 EquipDropTimes;
  Vec2 ResDropTimes;
  int BossDropCount = 0;
  OrderedMap<int, int> BossDropRule;
  int BossResDropCount = 0;
  Unread<float> DropRatioTimes;
  float DropNumberTimes = 0;
  Unread<float> ExtraDropNumberTimes;  // the season's own resource does not drop here
  Unread<int> TotalScore;
  int ProgressScore = 0;
  int TimeScore = 0;  // these two only for a finished run
  int SurvivalScore = 0;
  const EndlessStageType* StageType_Ref = nullptr;
  const EndlessPreGeneration* PreGenBuilding_Ref = nullptr;
  std::vector<const AffixBaseInfo*> StageAffixs_Ref;
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  RECORD_DECLARE()
};

struct EndlessStageType {
  std::string StageType;
  std::string EndlessStageTypeKey;  // its placeholder is the number of the floor
  std::string BgColor;
  RECORD_DECLARE()
};

struct EndlessPreGeneration {
  int Id = 0;
  std::vector<PreBuildingBean> PreData;
  RECORD_DECLARE()
};

struct EndlessLuckyWheel {
  int SeasonId = 0;  // of the activity
  int Id = 0;
  RewardBean Reward;
  int Weight = 0;
  RECORD_DECLARE()
};

struct ActivityTask {
  std::string Mode;       // "endless" or "tower"
  ::TaskType TaskType{};  // Daily or Season
  int TaskId = 0;
  std::string TaskName;
  ::TaskConditionType ConditionType{};
  int ConditionParam = 0;
  RewardBean Rewards;
  RECORD_DECLARE()
};

struct TowerEndlessWaveReward {
  int SeasonId = 0;  // 0 in all seasons
  int Wave = 0;
  std::vector<RewardBean> RewardList;
  std::vector<std::string> ItemDropPool;  // as in StageData, like all drops below, but for this wave alone
  std::vector<int> ItemDropRankList;
  Vec2 EquipDropTimes;
  Vec2 ResDropTimes;
  int BossDropCount = 0;
  OrderedMap<int, int> BossDropRule;
  int BossResDropCount = 0;
  Unread<float> DropRatioTimes;
  float DropNumberTimes = 0;
  Vec2 ExtraResDropTimes;          // finds of the season's own resource
  float ExtraDropNumberTimes = 0;  // raises their amounts
  std::vector<const Config::ItemDropPool*> ItemDropPool_Ref;
  RECORD_DECLARE()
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
