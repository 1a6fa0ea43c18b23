#pragma once
// The weapon id that some save documents contain. The hero carries the weapon that is equipped in the bag (BagData).
#include "game/common/Singleton.h"
#include "game/save/GameSaveStore.h"

class HeroWeaponDataManager : public Singleton<HeroWeaponDataManager> {
 public:
  static int GetCurrentHeroWeaponId() { return GameSaveStore::GetInt("CurrentHeroWeapon"); }  // 0 for none
};
