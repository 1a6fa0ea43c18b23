#pragma once
// Battle cards of every kind.
#include "game/config/Enums.h"
#include "game/config/Table.h"
#include "game/config/Weapon.h"

namespace Config {
struct AffixBaseInfo;
struct CardDataBase;
struct UnlockConfig;

struct CardPreConditionBean {
  ::CardPreCondition PreConditionType{};  // how the entry is tested against the owner's card list
  std::vector<int> Cards;                 // card ids the condition names
  int Count = 0;                          // threshold of Count and AnyCount
  std::vector<const CardDataBase*> Cards_Ref;
  RECORD_HERE()
};

struct CardDataBase {
  int Id = 0;             // the card id, the table key, shared by the card's detail row
  bool IsEnable = false;  // the card may be offered
  std::string CardName;   // localisation key of the card name (every card widget of Battle UI)
  std::string CardDesc;   // localisation key of the card description
  std::string CardIcon;   // sprite name of the card picture (card widgets, contract windows)
  ::Tire Tire{};
  int Limit = 0;                                   // highest number of copies of the card an owner may hold
  ::CardType CardType{};                           // what the card does and which window offers it
  ::CardTypeBg CardTypeBg{};                       // background of a level-up card
  std::vector<CardPreConditionBean> PreCondition;  // conditions on the owner's cards
  std::vector<int> Mutex;                          // card ids that exclude this card
  std::optional<std::string> UnlockConfig;         // key of a feature unlock
  std::vector<::StageType> ExcludeByStageType;
  std::vector<const CardDataBase*> Mutex_Ref;
  const Config::UnlockConfig* UnlockConfig_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_Building {
  int Id = 0;                // the card id, the table key
  std::string BuildingName;  // actor name of the building
  std::vector<::ElementType> ElementList;
  std::optional<std::string> FixedAffix;
  const CardDataBase* Id_Ref = nullptr;
  const AffixBaseInfo* FixedAffix_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_BuildingProperty {
  int Id = 0;  // the card id, the table key
  std::vector<std::string> FixedAffix;
  const CardDataBase* Id_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_Contract {
  int Id = 0;  // the card id, the table key
  std::vector<ElementConditionBean>
      ElementCondition;           // element counts the battle must reach for the contract to be active
  ::ContractType ContractType{};  // the contract
  std::optional<std::string> DefaultWeapon;
  const CardDataBase* Id_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_Property {
  int Id = 0;  // the card id, the table key
  int Price = 0;
  std::string BuildingName;
  int Level = 0;
  const CardDataBase* Id_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_Relic {
  int Id = 0;                // the card id, the table key
  std::string AffixResName;  // affix name of the relic
  const CardDataBase* Id_Ref = nullptr;
  const AffixBaseInfo* AffixResName_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_Skill {
  int Id = 0;                            // the card id, the table key
  bool IsBaseCard = false;               // creates the skill; otherwise it upgrades it
  std::optional<std::string> SkillName;  // name of the skill entity the card creates or upgrades
  std::string RelateEffect;              // affix name of the card's effect
  const CardDataBase* Id_Ref = nullptr;
  RECORD_HERE()
};

struct CardDataDetail_WeaponAction {
  int Id = 0;                           // the card id, the table key
  std::vector<std::string> FixedAffix;  // weapon-action affix names
  std::vector<std::string>
      WeaponNameList;  // weapon names for which the card may be offered, besides those of WeaponSubType
  ::WeaponSubType WeaponSubType{};
  const CardDataBase* Id_Ref = nullptr;
  RECORD_HERE()
};

struct CardEffectInfo {
  std::string CardEffect;  // the effect key, the table key
  ::AttributeType AttributeType{};
  ::AlgorithmType Algorithm{};
  bool ShowInDesc = false;
  ::CampType CampType{};
  ::DefenderType DefenderType{};
  ::AttackType AttackType{};
  ::TargetType TargetType{};
  RECORD_HERE()
};

struct CardEffectBean {
  std::string EffectName;
  float EffectValue = 0;
  const CardEffectInfo* EffectName_Ref = nullptr;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::CardDataBase::Id> TbCardDataBase;
extern MapTable<&Config::CardDataDetail_Building::Id> TbCardDataDetailBuilding;
extern MapTable<&Config::CardDataDetail_BuildingProperty::Id> TbCardDataDetailBuildingProperty;
extern MapTable<&Config::CardDataDetail_Contract::Id> TbCardDataDetailContract;
extern MapTable<&Config::CardDataDetail_Property::Id> TbCardDataDetailProperty;
extern MapTable<&Config::CardDataDetail_Relic::Id> TbCardDataDetailRelic;
extern MapTable<&Config::CardDataDetail_Skill::Id> TbCardDataDetailSkill;
extern MapTable<&Config::CardDataDetail_WeaponAction::Id> TbCardDataDetailWeaponAction;
extern MapTable<&Config::CardEffectInfo::CardEffect> TbCardEffectInfo;
}  // namespace Tables
