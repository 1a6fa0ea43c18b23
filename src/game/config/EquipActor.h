#pragma once
// What a worn necklace, ring or pet adds in battle.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct EquipAffixPool;

struct NecklaceBaseInfo {
  std::string EquipName;                    // equipment name of the necklace
  int Hp = 0;                               // base value of the first main property (health)
  float CritRate = 0;                       // base value of the second main property (critical rate)
  std::optional<std::string> CustomPrefab;  // asset name of the battle entity
  RECORD_HERE()
};

struct RingBaseInfo {
  std::string EquipName;  // equipment name of the ring
  int Hp = 0;
  float CritDmgRatio = 0;
  std::optional<std::string> CustomPrefab;
  RECORD_HERE()
};

struct PetBaseInfo {
  std::string EquipName;  // equipment name of the pet
  std::optional<std::string> CustomPrefab;
  std::vector<std::string> MainAffixPool;
  std::vector<const EquipAffixPool*> MainAffixPool_Ref;
  int HatchingTime = 0;  // hatching time of the pet's egg in seconds
  std::string PetName;   // localisation key of the pet's name (pet views, ranking views)
  std::optional<std::string> PetIcon;
  int PetRecycle = 0;      // amount of the resource Soul given when the pet is salvaged
  int PetSuperRecyle = 0;  // amount of the resource Mithril given in addition when the salvaged pet was a paid item
  std::vector<RewardBean> RecycleResList;  // further salvage yield of the pet
  int RemixPrice = 0;                      // base price of remixing a pet affix
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::NecklaceBaseInfo::EquipName> TbNecklaceBaseInfo;
extern MapTable<&Config::PetBaseInfo::EquipName> TbPetBaseInfo;
extern MapTable<&Config::RingBaseInfo::EquipName> TbRingBaseInfo;
}  // namespace Tables
