#pragma once
// Affixes and how buildings grow.
#include "game/config/Table.h"

enum class AlgorithmType;
enum class AttributeType;
enum class ElementEntityTypeTag;
enum class ElementType;
enum class MainEntityTypeTag;
enum class SubEntityTypeTag;
enum class Tire;

ENUM(AffixCondition, None = 0, OnAdd = 1, OnCritic = 10, OnKill = 11, OnBeKilled = 12, OnHit = 13, OnBeHitted = 14,
     OnBeReborn = 15, OnGetEXP = 16, OnSpecialAction = 17, OnGetEquipment = 18, OnGetRes = 19, OnPartStart = 20,
     OnMachineUsed = 21, OnBuildingBreak = 30, OnEnemyDead = 31, OnCoinChange = 32, OnContractActive = 33,
     WhenLowHp = 100, WhenFullHp = 101, WhenHighHp = 102, WhenStand = 200, WhenMove = 201, WhenCombat = 202,
     WhenOutOfCombat = 203, Custom = 300, All = 999)

ENUM(AffixShowType, None = 0, AutoSkill = 1, PassiveSkill = 2, AttackCountSkill = 3, EnhanceSkill = 4, WeaponAction = 5,
     OnlyAffix = 6, LockAffix = 7, Skill = 8, Na = 9, Fire = 10, Thunder = 11, Water = 12, Knife = 13, Wind = 14,
     Ban = 15)

ENUM(AffixType, Attribute = 0, Skill = 1, Effect = 2, WeaponAction = 3, Card = 4)

namespace Config {
struct ActorBaseInfo;
struct AffixBaseInfo;

struct AffixBean {
  ::AffixType AffixType{};
  ::AffixCondition Condition{};
  float ConditionValue = 0;  // share of the owner's health, for WhenLowHp and WhenHighHp
  float Duration = 0;        // 0 has no end
  ::AttributeType AttributeType{};
  ::AlgorithmType Algorithm{};
  float AttrValue = 0;
  std::string RelateSkill;  // an object of content/objects/skills; "WeaponAction" unlocks moves of the weapon
  std::string CustomData;   // numbers for that object, as JSON
  std::vector<std::string> TriggeredResName;  // other affixes that it triggers
  bool ShowInDesc = false;                    // a card shows this text in place of its own
  std::string DescKey;
  std::vector<std::string> DescValue;  // fill the placeholders of DescKey
  std::optional<std::string> ShowName;
  ::Tire AffixTire{};                      // colours the name
  std::vector<::ElementType> ElementList;  // count for contracts
  std::vector<const AffixBaseInfo*> TriggeredResName_Ref;
  RECORD_DECLARE()
};

struct AffixBaseInfo {
  std::string AffixResName;
  std::string FilterTag;  // a pet has one affix of each
  // Tags shown to the player. Besides, an OnlyAffix acts once per owner, and Ban keeps the hero out of endless modes.
  std::vector<::AffixShowType> ShowType;
  std::vector<AffixBean> AffixData;  // by level
  ::MainEntityTypeTag MainTag{};     // what a global affix applies to
  ::SubEntityTypeTag SubTag{};
  ::ElementEntityTypeTag ElementTag{};
  RECORD_DECLARE()
};

struct AffixShowTypeInfo {
  ::AffixShowType Showtype{};
  int SortOrder = 0;  // the highest first
  std::string Name;
  std::string Desc;  // after a tap
  std::string BgColor;
  std::string TextColor;
  Unread<std::string> TextOutline;
  RECORD_DECLARE()
};

struct AffixWeightBean {
  std::string AffixName;
  int AffixWeight = 0;
  int AffixRank = 0;  // lowest rank of an item that can get it
  const AffixBaseInfo* AffixName_Ref = nullptr;
  RECORD_DECLARE()
};

struct BuildBean {
  std::string BuildingName;
  int Price = 0;      // gold
  int NeedLevel = 0;  // of the camp
  const ActorBaseInfo* BuildingName_Ref = nullptr;
  RECORD_DECLARE()
};

struct BuildDrawBean {
  int DrawNum = 0;      // cards to choose at this level
  int DrawPrice = 0;    // gold for each of them
  int UpgrdePrice = 0;  // gold for the next level, when all are chosen
  int NeedLevel = 0;    // of the camp
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::AffixBaseInfo::AffixResName> TbAffixBaseInfo;
extern MapTable<&Config::AffixShowTypeInfo::Showtype> TbAffixShowTypeInfo;
}  // namespace Tables
