#include "game/config/Endless.h"

#include "game/config/Affix.h"
#include "game/config/Item.h"
#include "game/config/StageType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"

namespace Config {
RECORD_DEFINE(EndlessStageInfo, SeasonId, Floor, StageType, StageSceneName, DefaultGold, PreGenBuilding, StageAffixs,
              FirstClear, TimeConfig, TimeReward1, TimeReward2, TimeReward3, TotalTime, TotalExp, HpTimes,
              DmgRatioTimes, MaxEnemyCount, BornRadiusInner, BornRadiusOuter, RecycleRadius, Enemys,
              EnvironmentPrefabName, DeadRingStartTime, DeaRingScaleTime, DeadRingMaxRadius, DeadRingMinRadius,
              DeadRingHpRatio, ItemDropPool, ItemDropRankList, EquipDropTimes, ResDropTimes, BossDropCount,
              BossDropRule, BossResDropCount, DropRatioTimes, DropNumberTimes, ExtraDropNumberTimes, TotalScore,
              ProgressScore, TimeScore, SurvivalScore)
REFERENCE(EndlessStageInfo, StageType, TbEndlessStageType)
REFERENCE(EndlessStageInfo, PreGenBuilding, TbEndlessPreGeneration)
REFERENCE(EndlessStageInfo, StageAffixs, TbAffixBaseInfo)
REFERENCE(EndlessStageInfo, ItemDropPool, TbItemDropPool)
RECORD_DEFINE(EndlessStageType, StageType, EndlessStageTypeKey, BgColor)
RECORD_DEFINE(EndlessPreGeneration, Id, PreData)
RECORD_DEFINE(EndlessLuckyWheel, SeasonId, Id, Reward, Weight)
RECORD_DEFINE(ActivityTask, Mode, TaskType, TaskId, TaskName, ConditionType, ConditionParam, Rewards)
RECORD_DEFINE(TowerEndlessWaveReward, SeasonId, Wave, RewardList, ItemDropPool, ItemDropRankList, EquipDropTimes,
              ResDropTimes, BossDropCount, BossDropRule, BossResDropCount, DropRatioTimes, DropNumberTimes,
              ExtraResDropTimes, ExtraDropNumberTimes)
REFERENCE(TowerEndlessWaveReward, ItemDropPool, TbItemDropPool)
}  // namespace Config

namespace Tables {
decltype(TbEndlessLuckyWheel) TbEndlessLuckyWheel{"battle_stage_endless_tbendlessluckywheel"};
decltype(TbEndlessStageInfo) TbEndlessStageInfo{"battle_stage_endless_tbendlessstageinfo"};
decltype(TbTowerEndlessWaveReward) TbTowerEndlessWaveReward{"battle_stage_towerendless_tbtowerendlesswavereward"};
decltype(TbActivityTask) TbActivityTask{"battle_stage_endless_tbactivitytask"};
decltype(TbEndlessPreGeneration) TbEndlessPreGeneration{"battle_stage_endless_tbendlesspregeneration"};
decltype(TbEndlessStageType) TbEndlessStageType{"battle_stage_endless_tbendlessstagetype"};
}  // namespace Tables
