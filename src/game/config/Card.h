#pragma once
// Battle cards of every kind.
#include "game/config/Table.h"
#include "game/config/Weapon.h"

enum class ContractType;
enum class ElementType;
enum class StageType;
enum class Tire;

ENUM(CardPreCondition, None = 0, Any = 1, All = 2, Count = 3, AnyCount = 4)

ENUM(CardType, None = 0, Building = 1, BuildingProperty = 2, Property = 3, Consume = 4, Buff = 5, Skill = 6,
     GlobalSkill = 7, WeaponAction = 8, Relic = 9, Contract = 10, All = 11)

ENUM(CardTypeBg, None = 0, Building = 1, Player = 2, Skill = 3)

namespace Config {
struct AffixBaseInfo;
struct CardDataBase;
struct UnlockConfig;

struct CardPreConditionBean {
  ::CardPreCondition PreConditionType{};  // how many of the cards the owner must have
  std::vector<int> Cards;
  int Count = 0;  // for Count and AnyCount
  std::vector<const CardDataBase*> Cards_Ref;
  RECORD_DECLARE()
};

struct CardDataBase {
  int Id = 0;
  bool IsEnable = false;  // false: never offered
  std::string CardName;
  std::string CardDesc;
  std::string CardIcon;
  Unread<::Tire> Tire;
  int Limit = 0;  // how often one owner can have it; 0: no limit
  ::CardType CardType{};
  ::CardTypeBg CardTypeBg{};                       // its background
  std::vector<CardPreConditionBean> PreCondition;  // all must hold
  std::vector<int> Mutex;                          // not offered to an owner of one of these
  std::optional<std::string> UnlockConfig;         // the feature that opens it
  std::vector<::StageType> ExcludeByStageType;     // where it is never offered
  std::vector<const CardDataBase*> Mutex_Ref;
  const Config::UnlockConfig* UnlockConfig_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_Building {
  int Id = 0;
  std::string BuildingName;
  std::vector<::ElementType> ElementList;  // count for contracts
  std::optional<std::string> FixedAffix;
  const CardDataBase* Id_Ref = nullptr;
  const AffixBaseInfo* FixedAffix_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_BuildingProperty {
  int Id = 0;
  std::vector<std::string> FixedAffix;
  const CardDataBase* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_Contract {
  int Id = 0;
  std::vector<ElementConditionBean> ElementCondition;  // in force while the player's side has these
  ::ContractType ContractType{};
  std::optional<std::string> DefaultWeapon;  // with which it strikes
  const CardDataBase* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_Relic {
  int Id = 0;
  std::string AffixResName;
  const CardDataBase* Id_Ref = nullptr;
  const AffixBaseInfo* AffixResName_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_Skill {
  int Id = 0;
  bool IsBaseCard = false;  // brings the skill; the others raise it
  std::optional<std::string> SkillName;
  std::string RelateEffect;  // the affix with its numbers
  const CardDataBase* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardDataDetail_WeaponAction {
  int Id = 0;
  std::vector<std::string> FixedAffix;      // those that unlock the moves
  std::vector<std::string> WeaponNameList;  // only with one of these weapons, or one of the kind below
  ::WeaponSubType WeaponSubType{};
  const CardDataBase* Id_Ref = nullptr;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::CardDataBase::Id> TbCardDataBase;
extern MapTable<&Config::CardDataDetail_Building::Id> TbCardDataDetailBuilding;
extern MapTable<&Config::CardDataDetail_BuildingProperty::Id> TbCardDataDetailBuildingProperty;
extern MapTable<&Config::CardDataDetail_Contract::Id> TbCardDataDetailContract;
extern MapTable<&Config::CardDataDetail_Relic::Id> TbCardDataDetailRelic;
extern MapTable<&Config::CardDataDetail_Skill::Id> TbCardDataDetailSkill;
extern MapTable<&Config::CardDataDetail_WeaponAction::Id> TbCardDataDetailWeaponAction;
}  // namespace Tables
