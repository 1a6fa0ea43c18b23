#include "game/screens/battle/DefeatAdvice.h"

#include <algorithm>

#include "game/battle/stage/BattleRunData.h"
#include "game/config/Gacha.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/TalentData.h"

namespace {
bool CanWearBetter() {
  return Bag().equipDataList.FindIf(
      [](const EquipData& item) { return item.IsKnown() && Bag().IsBetterThanWorn(item); });
}
bool CanWish() {
  const auto isPaid = [](const std::string& pool) {
    return Resources().GetRes(ResType::GotchaCoin) >= Tables::TbGachaPoolBase.Get(pool).SingleDrawPrice;
  };
  return Gacha().CheckCanFreeDraw(false) || std::ranges::any_of(Gacha().GetEnableDrawPool(), isPaid);
}
bool CanLevelUpWeapon() {
  const EquipData* weapon = Bag().GetCurrentWeaponData();
  if (!weapon || !weapon->CanLevelUp()) return false;
  const ResPrice price = weapon->GetLevelUpPrice();
  return Resources().GetRes(price.type) >= price.amount;
}
bool CanLearn() {
  const auto* hum = Talents().GetCheapest();
  return hum && Resources().GetRes(ResType::Gene) >= hum->Price;
}

// The most useful first, after what the next lesson teaches: the player meets that first on the island.
constexpr DefeatAdvice Advice[] = {{"equipSystem", "DefeatAdvice:Wear", CanWearBetter},
                                   {"gachaSystem", "DefeatAdvice:Wish", CanWish, "gacha"},
                                   {"equipSystem", "DefeatAdvice:LevelUp", CanLevelUpWeapon},
                                   {"talentSystem", "DefeatAdvice:Hum", CanLearn, "talent"}};
}  // namespace

const DefeatAdvice* AdviseAfterDefeat() {
  if (Run().IsActivity()) return nullptr;  // nothing the player owns helps there
  const DefeatAdvice* best = nullptr;
  for (const DefeatAdvice& advice : Advice) {
    if (!Unlocks().IsUseUnlock(advice.feature) || !advice.isPossible()) continue;
    if (Tutorial().IsNextLesson(advice.lesson)) return &advice;
    if (!best) best = &advice;
  }
  return best;
}
