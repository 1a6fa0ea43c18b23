#pragma once
// Records and tables that the format of the design data has, but no rule of the game needs.
#include "game/config/Enums.h"
#include "game/config/Table.h"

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
