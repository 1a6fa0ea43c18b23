#include "game/config/Growth.h"

#include "game/config/Affix.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"

namespace Config {
RECORD_DEFINE(TowerUnlockInfo, Id, Icon, UnlockName, UnlockDesc, UnlockConfig)
REFERENCE(TowerUnlockInfo, UnlockConfig, TbUnlockConfig)
RECORD_DEFINE(TowerUpgradeInfo, AttributeType, Id, Value, Price)
RECORD_DEFINE(TalentBaseInfo, Id, Price, TalentIcon, Tire, TalentType, IsStart, AffixResName)
REFERENCE(TalentBaseInfo, AffixResName, TbAffixBaseInfo)
RECORD_DEFINE(TalentGridInfo, Id, TalentGridName, Step, FinalReward, TalentGridIcon, FinalRewardIcon, FinalRewardName,
              FinalRewardDesc)
}  // namespace Config

namespace Tables {
decltype(TbTowerUpgradeInfo) TbTowerUpgradeInfo{"battle_towerupgradesystem_tbtowerupgradeinfo"};
decltype(TbTalentBaseInfo) TbTalentBaseInfo{"battle_talentsystem_tbtalentbaseinfo"};
decltype(TbTalentGridInfo) TbTalentGridInfo{"battle_talentsystem_tbtalentgridinfo"};
decltype(TbTowerUnlockInfo) TbTowerUnlockInfo{"battle_towerupgradesystem_tbtowerunlockinfo"};
}  // namespace Tables
