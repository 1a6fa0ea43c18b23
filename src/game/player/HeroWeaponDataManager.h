#pragma once
// A weapon of the hero beside his bag: its number is a member of the save document. What he really holds is worn from
// the bag (BagData).
#include "game/common/Singleton.h"
#include "game/player/EquipData.h"
#include "game/player/GameSaveStore.h"

class HeroWeaponDataManager : public Singleton<HeroWeaponDataManager> {
 public:
  static int GetCurrentHeroWeaponId() { return GameSaveStore::GetInt("CurrentHeroWeapon"); }
  // One that lies in no bag; null when there is none of that name.
  static std::unique_ptr<EquipData> CreateWeaponByWeaponName(const std::string& weaponName) {
    return EquipData::CreateEquipData(0, weaponName, ItemSource::Default);
  }
};
