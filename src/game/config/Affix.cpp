#include "game/config/Affix.h"

#include "game/config/Actor.h"

namespace Config {
RECORD_THERE(AffixBean, AffixType, Condition, ConditionValue, Duration, AttributeType, Algorithm, AttrValue,
             RelateSkill, CustomData, TriggeredResName, ShowInDesc, DescKey, DescValue, ShowName, AffixTire,
             ElementList)
REFERENCE(AffixBean, TriggeredResName, TbAffixBaseInfo)
RECORD_THERE(AffixBaseInfo, AffixResName, FilterTag, ShowType, AffixData, MainTag, SubTag, ElementTag)
RECORD_THERE(AffixShowTypeInfo, Showtype, SortOrder, Name, Desc, BgColor, TextColor, TextOutline)
RECORD_THERE(AffixWeightBean, AffixName, AffixWeight, AffixRank)
REFERENCE(AffixWeightBean, AffixName, TbAffixBaseInfo)
RECORD_THERE(BuildBean, BuildingName, Price, NeedLevel)
REFERENCE(BuildBean, BuildingName, TbActorBaseInfo)
RECORD_THERE(BuildDrawBean, DrawNum, DrawPrice, UpgrdePrice, NeedLevel)
}  // namespace Config

namespace Tables {
decltype(TbAffixBaseInfo) TbAffixBaseInfo{"battle_card_tbaffixbaseinfo"};
decltype(TbAffixShowTypeInfo) TbAffixShowTypeInfo{"battle_card_tbaffixshowtypeinfo"};
}  // namespace Tables
