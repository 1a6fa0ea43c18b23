#include "game/config/Affix.h"

#include "game/config/Actor.h"
#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"

namespace Config {
RECORD_DEFINE(AffixBean, AffixType, Condition, ConditionValue, Duration, AttributeType, Algorithm, AttrValue,
              RelateSkill, CustomData, TriggeredResName, ShowInDesc, DescKey, DescValue, ShowName, AffixTire,
              ElementList)
REFERENCE(AffixBean, TriggeredResName, TbAffixBaseInfo)
RECORD_DEFINE(AffixBaseInfo, AffixResName, FilterTag, ShowType, AffixData, MainTag, SubTag, ElementTag)
RECORD_DEFINE(AffixShowTypeInfo, Showtype, SortOrder, Name, Desc, BgColor, TextColor, TextOutline)
RECORD_DEFINE(AffixWeightBean, AffixName, AffixWeight, AffixRank)
REFERENCE(AffixWeightBean, AffixName, TbAffixBaseInfo)
RECORD_DEFINE(BuildBean, BuildingName, Price, NeedLevel)
REFERENCE(BuildBean, BuildingName, TbActorBaseInfo)
RECORD_DEFINE(BuildDrawBean, DrawNum, DrawPrice, UpgrdePrice, NeedLevel)
}  // namespace Config

namespace Tables {
decltype(TbAffixBaseInfo) TbAffixBaseInfo{"battle_card_tbaffixbaseinfo"};
decltype(TbAffixShowTypeInfo) TbAffixShowTypeInfo{"battle_card_tbaffixshowtypeinfo"};
}  // namespace Tables
