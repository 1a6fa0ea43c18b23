#pragma once
// Records, tables and enums that the format of the design data has, but no rule of the game needs.
#include "game/config/BattleEnums.h"
#include "game/config/Table.h"

enum class AttributeType;
enum class StageType;

ENUM(OpenType, Permanent = 0)

ENUM(FeatureType, None = 0, LootSlot = 1, EggHatch = 2, EggSlot = 3, UnlockRelic = 4, UnlockTower = 5,
     UnlockNecklace = 6, UnlockContract = 7)

ENUM(AffixEffectType, None = 0, HpRecover = 1, HpRecoverRatio = 2, MagicShield = 3, Inspire = 4, ATField = 5,
     GoldenTouch = 6, Capital = 7, All = 8)

ENUM(BulletType, Raycast = 0, Physics = 1)

namespace Config {
struct CardDataBase;

struct CardDataDetail_Property {
  int Id = 0;
  int Price = 0;
  std::string BuildingName;
  int Level = 0;
  const CardDataBase* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct CardEffectInfo {
  std::string CardEffect;
  ::AttributeType AttributeType{};
  ::AlgorithmType Algorithm{};
  bool ShowInDesc = false;
  ::CampType CampType{};
  ::DefenderType DefenderType{};
  ::AttackType AttackType{};
  ::TargetType TargetType{};
  RECORD_DECLARE()
};

struct CardEffectBean {
  std::string EffectName;
  float EffectValue = 0;
  const CardEffectInfo* EffectName_Ref = nullptr;
  RECORD_DECLARE()
};

struct StageInfoBean {
  int ChapterNo = 0;
  int StageNo = 0;
  ::StageType StageType{};
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::CardDataDetail_Property::Id> TbCardDataDetailProperty;
extern MapTable<&Config::CardEffectInfo::CardEffect> TbCardEffectInfo;
}  // namespace Tables
