#pragma once
// Tower upgrades and talents.
#include "game/config/Table.h"

enum class AttributeType;
enum class Tire;

ENUM(TalentType, None = 0, Attribute = 1, Feature = 2, Block = 3, All = 4)

namespace Talent {
ENUM(Tire, None = 0, Common = 1, Uncommon = 2, All = 3)
}  // namespace Talent

namespace Config {
struct AffixBaseInfo;
struct UnlockConfig;

struct TowerUnlockInfo {
  int Id = 0;
  std::string Icon;
  std::string UnlockName;
  std::string UnlockDesc;  // after a tap
  std::string UnlockConfig;
  const Config::UnlockConfig* UnlockConfig_Ref = nullptr;
  RECORD_DECLARE()
};

struct TowerUpgradeInfo {
  ::AttributeType AttributeType{};
  int Id = 0;       // the level, from 1 on
  float Value = 0;  // share by which it raises the attribute
  int Price = 0;    // Hammer
  RECORD_DECLARE()
};

struct TalentBaseInfo {
  int Id = 0;     // grid * 100 + cell
  int Price = 0;  // Gene
  std::string TalentIcon;
  ::Talent::Tire Tire{};
  ::TalentType TalentType{};
  bool IsStart = false;  // open whatever its neighbours are
  std::optional<std::string> AffixResName;
  const AffixBaseInfo* AffixResName_Ref = nullptr;
  RECORD_DECLARE()
};

struct TalentGridInfo {
  int Id = 0;
  std::string TalentGridName;
  int Step = 0;  // talents that complete it
  Unread<std::string> FinalReward;
  std::string TalentGridIcon;
  Unread<std::string> FinalRewardIcon;
  Unread<std::string> FinalRewardName;
  Unread<std::string> FinalRewardDesc;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::TowerUpgradeInfo::AttributeType, &Config::TowerUpgradeInfo::Id> TbTowerUpgradeInfo;
extern MapTable<&Config::TalentBaseInfo::Id> TbTalentBaseInfo;
extern MapTable<&Config::TalentGridInfo::Id> TbTalentGridInfo;
extern MapTable<&Config::TowerUnlockInfo::Id> TbTowerUnlockInfo;
}  // namespace Tables
