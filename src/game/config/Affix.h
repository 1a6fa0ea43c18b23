#pragma once
// Affixes and how buildings grow.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct ActorBaseInfo;
struct AffixBaseInfo;

struct AffixBean {
  ::AffixType AffixType{};          // kind of the affix level (Attribute, Skill, Effect, WeaponAction, Card)
  ::AffixCondition Condition{};     // when the effect of the level triggers
  float ConditionValue = 0;         // threshold of the hit-point conditions
  float Duration = 0;               // seconds an attribute effect lasts once triggered
  ::AttributeType AttributeType{};  // attribute an attribute effect changes
  ::AlgorithmType Algorithm{};      // how the value enters the attribute (plus, times, initial, afterPlus, afterTimes
  float AttrValue = 0;              // the value added to the attribute
  std::string RelateSkill;
  std::string CustomData;
  std::vector<std::string> TriggeredResName;  // affix names this level triggers
  bool ShowInDesc = false;                    // cards show this level's text, not their own
  std::string DescKey;                        // localisation key of the level's description format
  std::vector<std::string> DescValue;         // texts put into the placeholders of DescKey, in order
  std::optional<std::string>
      ShowName;        // localisation key of the affix's display name, shown in the colour of AffixTire
  ::Tire AffixTire{};  // rarity of the affix
  std::vector<::ElementType>
      ElementList;  // elements the level adds to its owner's element counts (skills, weapon actions, relics)
  std::vector<const AffixBaseInfo*> TriggeredResName_Ref;
  RECORD_HERE()
};

struct AffixBaseInfo {
  std::string AffixResName;  // the affix name, the table key
  std::string FilterTag;     // group tag of the affix
  std::vector<::AffixShowType> ShowType;
  std::vector<AffixBean> AffixData;     // the affix's levels
  ::MainEntityTypeTag MainTag{};        // target filter of a global affix
  ::SubEntityTypeTag SubTag{};          // see MainTag
  ::ElementEntityTypeTag ElementTag{};  // see MainTag
  RECORD_HERE()
};

struct AffixShowTypeInfo {
  ::AffixShowType Showtype{};  // the tag, the table key
  int SortOrder = 0;           // order of tags on an affix item, highest first
  std::string Name;            // localisation key of the tag text
  std::string Desc;            // localisation key of the tip shown when the tag is tapped
  std::string BgColor;         // HTML colour text of the tag background
  std::string TextColor;       // HTML colour text of the tag text
  std::string TextOutline;
  RECORD_HERE()
};

struct AffixWeightBean {
  std::string AffixName;  // the affix's name in TbAffixBaseInfo
  int AffixWeight = 0;
  int AffixRank = 0;  // lowest item rank at which the affix can be rolled
  const AffixBaseInfo* AffixName_Ref = nullptr;
  RECORD_HERE()
};

struct BuildBean {
  std::string BuildingName;  // actor name of the building built at that level
  int Price = 0;             // gold price of building it (entry 0) or of raising the slot to that level
  int NeedLevel = 0;         // camp level the battle must have reached for that level
  const ActorBaseInfo* BuildingName_Ref = nullptr;
  RECORD_HERE()
};

struct BuildDrawBean {
  int DrawNum = 0;      // number of card choices the slot offers at this level
  int DrawPrice = 0;    // gold price of one card choice at this level, before the battle's discount
  int UpgrdePrice = 0;  // gold price of raising the slot from this level to the next once its choices are used up
  int NeedLevel = 0;    // camp level needed for this level
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::AffixBaseInfo::AffixResName> TbAffixBaseInfo;
extern MapTable<&Config::AffixShowTypeInfo::Showtype> TbAffixShowTypeInfo;
}  // namespace Tables
