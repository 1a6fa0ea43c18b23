#pragma once
// What a worn necklace, ring or pet adds in battle.
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct EquipAffixPool;

struct NecklaceBaseInfo {
  std::string EquipName;
  int Hp = 0;  // at level 1, like the next one
  float CritRate = 0;
  std::optional<std::string> CustomPrefab;  // the object to show; none: the one named EquipName
  RECORD_DECLARE()
};

struct RingBaseInfo {
  std::string EquipName;
  int Hp = 0;
  float CritDmgRatio = 0;
  std::optional<std::string> CustomPrefab;
  RECORD_DECLARE()
};

struct PetBaseInfo {
  std::string EquipName;
  std::optional<std::string> CustomPrefab;
  std::vector<std::string> MainAffixPool;
  std::vector<const EquipAffixPool*> MainAffixPool_Ref;
  int HatchingTime = 0;  // seconds
  std::string PetName;
  std::optional<std::string> PetIcon;
  int PetRecycle = 0;      // Soul from salvage
  int PetSuperRecyle = 0;  // Mithril on top, for what was drawn or exchanged
  std::vector<RewardBean> RecycleResList;
  int RemixPrice = 0;  // Soul, times PetAffixRemixPriceRatio
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::NecklaceBaseInfo::EquipName> TbNecklaceBaseInfo;
extern MapTable<&Config::PetBaseInfo::EquipName> TbPetBaseInfo;
extern MapTable<&Config::RingBaseInfo::EquipName> TbRingBaseInfo;
}  // namespace Tables
