#pragma once
// The number of a hero's weapon that the save document may name. The hero carries the one worn in the bag (BagData).
#include "game/common/Singleton.h"
#include "game/save/GameSaveStore.h"

class HeroWeaponDataManager : public Singleton<HeroWeaponDataManager> {
 public:
  static int GetCurrentHeroWeaponId() { return GameSaveStore::GetInt("CurrentHeroWeapon"); }  // 0 when it names none
};
