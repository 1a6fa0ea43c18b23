#pragma once
// What the hands of cards in a battle hold, and what new ones cost. Skills change that.
#include <vector>

#include "base/Math.h"

namespace Config {
struct CardDataBase;
}

struct HandRules {
  int BuildingUpgradeChooseCount = 3;  // cards in a hand for a building

  // ---- At each level of the hero
  int LevelUpCardCount = 3;        // cards in the hand
  int LevelUpOnceChooseCount = 1;  // of these the player takes so many,
  int TheLevelUpChooseCount = 0;   // and has taken so many at this level
  int UpgradeLevel = 0;            // levels whose card is still to be chosen

  float WeaponActionRate = 0;  // chance that the next hand holds a weapon action
  int SkillCardShowCount = 0;  // skill and contract hands shown so far
  void UpdateCardChooseRate(const std::vector<const Config::CardDataBase*>& hand);

  // ---- Another hand in place of the one that is shown
  static constexpr int NormalRefreshPrice = 2;
  float RefreshPriceDiscount = 1;
  int RealRefreshPrice() const { return CeilToInt(RefreshPriceDiscount * NormalRefreshPrice); }
  int OnceFreeRefreshCount = 0;  // for each level, and each purchase at a building
  int TotalSkillFreeRefreshCount = 0, TotalBuildingFreeRefreshCount = 0;
};
