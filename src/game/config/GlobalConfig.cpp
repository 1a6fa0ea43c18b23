#include "game/config/GlobalConfig.h"

#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"

namespace Config {
RECORD_DEFINE(GameConfig, DefaultRes, DefaultGold, PetAffixRemixSuccessRatio, PetAffixRemixPriceRatio, WeeklyMaxExp,
              DailyMaxExp, AffixRankRatio, AffixTireRatio, StageTypeStarColors, DefaultMaxEnergy, EnergyAddTime,
              EnterSecretEnergy, RebornTime, SideBarReward, AddShortcutReward, ShareReward, ShareRewardLimit,
              MaxContractCount)
RECORD_DEFINE(AttributeConfig, AttributeType, IsInt, ShowFormat, AttName, Icon, EnableLimitChangeMin, LimitChangeMin,
              EnableLimitChangeMax, LimitChangeMax)
RECORD_DEFINE(GameTutorial, BigStep, GuideType, TriggerParams, StartStageCondition, SmallStep, HintText, HintPos)
RECORD_DEFINE(UnlockBean, LockType, LockParam)
RECORD_DEFINE(UnlockConfig, PhaseID, FeatureKey, PhaseType, UnlockData, IsShowUnlockInfo, FeatureTypeKey, FeatureIcon,
              FeatureNameKey, FeatureDescKey)
}  // namespace Config

namespace Tables {
decltype(TbGameConfig) TbGameConfig{"globalconfig_tbgameconfig"};
decltype(TbAttributeConfig) TbAttributeConfig{"globalconfig_tbattributeconfig"};
decltype(TbGameTutorial) TbGameTutorial{"globalconfig_tbgametutorial"};
decltype(TbUnlockConfig) TbUnlockConfig{"globalconfig_tbunlockconfig"};
}  // namespace Tables
