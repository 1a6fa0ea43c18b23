#include "game/config/UnreadRecords.h"

#include "game/config/AttributeType.h"
#include "game/config/Card.h"
#include "game/config/StageType.h"

namespace Config {
RECORD_DEFINE(CardDataDetail_Property, Id, Price, BuildingName, Level)
REFERENCE(CardDataDetail_Property, Id, TbCardDataBase)
RECORD_DEFINE(CardEffectInfo, CardEffect, AttributeType, Algorithm, ShowInDesc, CampType, DefenderType, AttackType,
              TargetType)
RECORD_DEFINE(CardEffectBean, EffectName, EffectValue)
REFERENCE(CardEffectBean, EffectName, TbCardEffectInfo)
RECORD_DEFINE(StageInfoBean, ChapterNo, StageNo, StageType)
}  // namespace Config

namespace Tables {
decltype(TbCardDataDetailProperty) TbCardDataDetailProperty{"battle_card_tbcarddatadetail_property"};
decltype(TbCardEffectInfo) TbCardEffectInfo{"battle_card_tbcardeffectinfo"};
}  // namespace Tables
