#include "game/config/Stage.h"

#include "game/config/Card.h"
#include "game/config/Item.h"
#include "game/config/StageType.h"
#include "game/config/Task.h"
#include "game/config/Wave.h"

namespace Config {
RECORD_DEFINE(ChapterInfo, Chapter, StageNumber, ImgBgColor, ImgChapterBgColor, ImgTitleBgColor, ImgBonusBgColor)
RECORD_DEFINE(StageData, Chapter, Id, StageType, WaveInfo, WaveDetail, StageName, StageSceneName, StageIco, DefaultGold,
              ItemDropPool, ItemDropRankList, EquipDropTimes, ResDropTimes, BossDropCount, BossDropRule,
              BossResDropCount, DropRatioTimes, DropNumberTimes, MaxCampLevel, HpTimes, DmgRatioTimes, StageTask,
              StageTrapName, TrapDmgRatioTimes)
REFERENCE(StageData, WaveInfo, TbWaveInfo)
REFERENCE(StageData, WaveDetail, TbWaveDetailData)
REFERENCE(StageData, ItemDropPool, TbItemDropPool)
REFERENCE(StageData, StageTask, TbStageTask)
RECORD_DEFINE(StageGuideConfig, Id, SkinNo, WeaponId, RingId, NecklaceId, PetId)
RECORD_DEFINE(PreBuildingBean, PlaceHolderName, Cards, TargetLevel)
REFERENCE(PreBuildingBean, Cards, TbCardDataBase)
RECORD_DEFINE(StagePreGeneration, Id, PreData)
REFERENCE(StagePreGeneration, Id, TbWaveInfo)
}  // namespace Config

namespace Tables {
decltype(TbStageData) TbStageData{"battle_stage_tbstagedata"};
decltype(TbStagePreGeneration) TbStagePreGeneration{"battle_stage_tbstagepregeneration"};
decltype(TbChapterInfo) TbChapterInfo{"battle_stage_tbchapterinfo"};
decltype(TbStageGuideConfig) TbStageGuideConfig{"battle_stage_tbstageguideconfig"};
}  // namespace Tables
