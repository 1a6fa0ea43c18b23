#include "game/config/Card.h"

#include "game/config/Affix.h"
#include "game/config/BattleEnums.h"
#include "game/config/GlobalConfig.h"
#include "game/config/StageType.h"

namespace Config {
RECORD_DEFINE(CardPreConditionBean, PreConditionType, Cards, Count)
REFERENCE(CardPreConditionBean, Cards, TbCardDataBase)
RECORD_DEFINE(CardDataBase, Id, IsEnable, CardName, CardDesc, CardIcon, Tire, Limit, CardType, CardTypeBg, PreCondition,
              Mutex, UnlockConfig, ExcludeByStageType)
REFERENCE(CardDataBase, Mutex, TbCardDataBase)
REFERENCE(CardDataBase, UnlockConfig, TbUnlockConfig)
RECORD_DEFINE(CardDataDetail_Building, Id, BuildingName, ElementList, FixedAffix)
REFERENCE(CardDataDetail_Building, Id, TbCardDataBase)
REFERENCE(CardDataDetail_Building, FixedAffix, TbAffixBaseInfo)
RECORD_DEFINE(CardDataDetail_BuildingProperty, Id, FixedAffix)
REFERENCE(CardDataDetail_BuildingProperty, Id, TbCardDataBase)
RECORD_DEFINE(CardDataDetail_Contract, Id, ElementCondition, ContractType, DefaultWeapon)
REFERENCE(CardDataDetail_Contract, Id, TbCardDataBase)
RECORD_DEFINE(CardDataDetail_Relic, Id, AffixResName)
REFERENCE(CardDataDetail_Relic, Id, TbCardDataBase)
REFERENCE(CardDataDetail_Relic, AffixResName, TbAffixBaseInfo)
RECORD_DEFINE(CardDataDetail_Skill, Id, IsBaseCard, SkillName, RelateEffect)
REFERENCE(CardDataDetail_Skill, Id, TbCardDataBase)
RECORD_DEFINE(CardDataDetail_WeaponAction, Id, FixedAffix, WeaponNameList, WeaponSubType)
REFERENCE(CardDataDetail_WeaponAction, Id, TbCardDataBase)
}  // namespace Config

namespace Tables {
decltype(TbCardDataBase) TbCardDataBase{"battle_card_tbcarddatabase"};
decltype(TbCardDataDetailBuilding) TbCardDataDetailBuilding{"battle_card_tbcarddatadetail_building"};
decltype(TbCardDataDetailBuildingProperty) TbCardDataDetailBuildingProperty{
    "battle_card_tbcarddatadetail_buildingproperty"};
decltype(TbCardDataDetailContract) TbCardDataDetailContract{"battle_card_tbcarddatadetail_contract"};
decltype(TbCardDataDetailRelic) TbCardDataDetailRelic{"battle_card_tbcarddatadetail_relic"};
decltype(TbCardDataDetailSkill) TbCardDataDetailSkill{"battle_card_tbcarddatadetail_skill"};
decltype(TbCardDataDetailWeaponAction) TbCardDataDetailWeaponAction{"battle_card_tbcarddatadetail_weaponaction"};
}  // namespace Tables
