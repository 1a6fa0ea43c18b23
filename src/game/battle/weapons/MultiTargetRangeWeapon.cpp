// Spreads the bullets of one attack over all targets in range.
#include "base/Random.h"
#include "game/battle/weapons/RangeWeapon.h"

namespace {
class MultiTargetRangeWeapon : public BattleEntityRangeWeaponBase {
 protected:
  Task<> AttackAsync(Ref<EntityTargetable> target) override {
    if (!actor || actor->allTargetInRange.empty()) return BattleEntityRangeWeaponBase::AttackAsync(target);
    // Shots that go to and fro between the muzzles stay on the weapon's own target.
    const bool isSpread = curActionData->MuzzleRandomType != LoopType::Yoyo;
    const auto targets = isSpread ? Rolls.Shuffled(actor->allTargetInRange) : std::vector{target};
    return FireShots(finalClipNumber, [this, targets, next = size_t{0}](int index, int muzzleIndex) mutable {
      EntityTargetable* at = targets[next++ % targets.size()].Get();
      Aim(at);
      CreateOneBullet(index, muzzleIndex, at);
    });
  }
};
REGISTER(Component, MultiTargetRangeWeapon);
}  // namespace
