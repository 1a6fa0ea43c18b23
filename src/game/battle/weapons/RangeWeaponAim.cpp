// How a range weapon finds the way for its bullets, and turns there.
#include "engine/Node.h"
#include "game/battle/weapons/RangeWeapon.h"

namespace {
constexpr float FacingAngle = 10;  // degrees off the target at which an attack may begin
}

bool BattleEntityRangeWeaponBase::HasRoot() const {
  if (!weaponRootTrans) Log::Error("weaponRootTrans 为空，武器: {}", equipName);
  return static_cast<bool>(weaponRootTrans);
}

std::optional<Vec3> BattleEntityRangeWeaponBase::CalculateLaunchAngle(const EntityTargetable* target) const {
  if (!HasRoot() || !target || !target->Visible()) return std::nullopt;
  const Vec3 way = target->TargetPos() - weaponRootTrans->WorldPosition();
  const float speed = finalInitialSpeed, squared = speed * speed;
  if (gravity == 0) return way.Normalized() * speed;
  const float x = way.OnGround().Length(), y = way.y;
  if (AlmostEqual(x, 0)) return Vec3{0, y >= 0 ? speed : -speed, 0};

  const float rest = squared * squared - gravity * (gravity * x * x + 2 * y * squared);
  if (rest < 0) return way.Normalized() * std::min(CalculateMinimumRequiredSpeed(x, y), 1.5f * speed);
  const float root = std::sqrt(rest);
  const float angle = Atan2(std::min((squared + root) / (gravity * x), (squared - root) / (gravity * x)), 1);
  return way.OnGround().Normalized() * (speed * std::cos(angle)) + Vec3{0, speed * std::sin(angle), 0};
}

// What a launch at 45 degrees needs.
float BattleEntityRangeWeaponBase::CalculateMinimumRequiredSpeed(float horizontalDistance,
                                                                 float verticalDistance) const {
  if (AlmostEqual(horizontalDistance, 0)) return std::sqrt(std::fabs(verticalDistance) * 2 * gravity);
  constexpr float Half = 0.99999994f;  // 2 cos² 45° in single precision
  const float k = (horizontalDistance - verticalDistance) * Half;
  return k <= 0 ? 2 * finalInitialSpeed : std::sqrt(gravity * horizontalDistance * horizontalDistance / k);
}

void BattleEntityRangeWeaponBase::Aim(const EntityTargetable* target) {
  launchDir = CalculateLaunchAngle(target).value_or(GetNode().Forward() * finalInitialSpeed);
  launchDirNormalized = launchDir.Normalized();
}

void BattleEntityRangeWeaponBase::RotateToTarget(float elapseSeconds) {
  if (!actor || !curActionData || curActionData->ControlByActor) return;
  const EntityTargetable* target = actor->currentTarget.Get();
  if (!target || !target->Visible() || !HasRoot()) return;
  Aim(target);
  weaponRootTrans->SetWorldRotation(RotateTowards(weaponRootTrans->WorldRotation(),
                                                  Quat::LookRotation(launchDirNormalized),
                                                  curActionData->RotateSpeed * elapseSeconds));
}

bool BattleEntityRangeWeaponBase::AngleCheck() {
  if (!HasRoot()) return false;
  const Vec3 way = actor->currentTarget->TargetPos() - weaponRootTrans->WorldPosition();
  return AngleBetween(weaponRootTrans->Forward().OnGround(), way.OnGround()) < FacingAngle;
}
