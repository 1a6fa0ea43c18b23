#pragma once
// Tower upgrades and talents.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct AffixBaseInfo;
struct UnlockConfig;

struct TowerUnlockInfo {
  int Id = 0;              // row id, the table key
  std::string Icon;        // sprite name of the item (shown plain when unlocked and under a lock mask when not)
  std::string UnlockName;  // localisation key of the item name, shown only when unlocked
  std::string UnlockDesc;
  std::string UnlockConfig;  // key of the feature unlock that unlocks the item
  const Config::UnlockConfig* UnlockConfig_Ref = nullptr;
  RECORD_HERE()
};

struct TowerUpgradeInfo {
  ::AttributeType AttributeType{};  // the upgraded attribute
  int Id = 0;                       // the level, counted from 1
  float Value = 0;                  // factor of the attribute at this level
  int Price = 0;                    // hammers (resource Hammer) paid to reach this level
  RECORD_HERE()
};

struct TalentBaseInfo {
  int Id = 0;                               // talent id
  int Price = 0;                            // genes (resource Gene) paid for the talent
  std::string TalentIcon;                   // sprite name of the talent
  ::Talent::Tire Tire{};                    // talent tier
  ::TalentType TalentType{};                // what the talent gives
  bool IsStart = false;                     // the talent is open from the start, whatever the state of its neighbours
  std::optional<std::string> AffixResName;  // affix name
  const AffixBaseInfo* AffixResName_Ref = nullptr;
  RECORD_HERE()
};

struct TalentGridInfo {
  int Id = 0;  // grid id, the table key
  std::string TalentGridName;
  int Step = 0;  // number of talents to buy to complete the grid
  std::string FinalReward;
  std::string TalentGridIcon;  // sprite name of the grid in the grid list, shown when the grid is unlocked
  std::string FinalRewardIcon;
  std::string FinalRewardName;
  std::string FinalRewardDesc;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::TowerUpgradeInfo::AttributeType, &Config::TowerUpgradeInfo::Id> TbTowerUpgradeInfo;
extern MapTable<&Config::TalentBaseInfo::Id> TbTalentBaseInfo;
extern MapTable<&Config::TalentGridInfo::Id> TbTalentGridInfo;
extern MapTable<&Config::TowerUnlockInfo::Id> TbTowerUnlockInfo;
}  // namespace Tables
