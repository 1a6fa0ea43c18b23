// Spreads the bullets of one attack over all targets in range.
#include <algorithm>

#include "base/Random.h"
#include "engine/Node.h"
#include "game/battle/weapons/RangeWeapon.h"

namespace {
class MultiTargetRangeWeapon : public BattleEntityRangeWeaponBase {
 protected:
  Task<> AttackAsync(Ref<EntityTargetable> target) override {
    if (!actor || actor->allTargetInRange.empty()) return BattleEntityRangeWeaponBase::AttackAsync(target);
    // With a single muzzle their order does not matter. Shots that go to and fro between several stay on one target.
    const LoopType order = finalMuzzleCount == 1 ? LoopType::Restart : curActionData->MuzzleRandomType;
    auto targets = order == LoopType::Yoyo ? std::vector{target} : Util::Random.Resuffle(actor->allTargetInRange);
    return FireShots(finalClipNumber, order, [this, targets](int index, int muzzleIndex) mutable {
      EntityTargetable* at = GetFirstAndMoveToEnd(targets);
      Aim(at);
      CreateOneBullet(index, muzzleIndex, at);
    });
  }
  Vec3 FireSoundPlace(Vec3) const override { return GetNode().WorldPosition(); }

 private:
  static EntityTargetable* GetFirstAndMoveToEnd(std::vector<Ref<EntityTargetable>>& list) {
    if (list.empty()) return nullptr;
    std::ranges::rotate(list, list.begin() + 1);
    return list.back().Get();
  }
};
REGISTER(Component, MultiTargetRangeWeapon);
}  // namespace
