// Spreads the bullets of one attack over all targets in range.
#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/weapons/RangeWeapon.h"

namespace {
class MultiTargetRangeWeapon : public BattleEntityRangeWeaponBase {
 protected:
  Task<> AttackAsync(Ref<EntityTargetable> target) override;

 private:
  void FireAt(int index, int muzzle, EntityTargetable* target) {
    Aim(target);
    CreateOneBullet(index, muzzle, target);
  }
};
REGISTER(Component, MultiTargetRangeWeapon);

Task<> MultiTargetRangeWeapon::AttackAsync(Ref<EntityTargetable> target) {
  co_await CancelWith(&attackCancel);
  if (!actor || actor->allTargetInRange.empty()) co_return void(BattleEntityRangeWeaponBase::AttackAsync(target));
  const auto all = Rolls.Shuffled(actor->allTargetInRange);
  const Config::RangeActionData& action = *curActionData;
  if (finalStartDelay > 0) co_await Delay(finalStartDelay);
  if (!CanFire()) co_return;
  size_t turn = 0;
  auto next = [&] { return all[turn++ % all.size()].Get(); };
  MuzzleOrder order(action.MuzzleRandomType, finalMuzzleCount);
  const double begun = Time.game;
  for (int i = 0; i < finalClipNumber; i++) {
    const double due = begun + i * static_cast<double>(action.FireDelay);  // so that frames do not stretch a volley
    if (due > Time.game) co_await Delay(due - Time.game);
    const int muzzle = order.Next();
    // A volley that goes to and fro stays on the weapon's own target.
    if (muzzle >= 0) FireAt(i, muzzle, action.MuzzleRandomType == LoopType::Yoyo ? target.Get() : next());
    for (int m = 0; muzzle < 0 && m < finalMuzzleCount; m++) FireAt(i, m, next());
  }
}
}  // namespace
