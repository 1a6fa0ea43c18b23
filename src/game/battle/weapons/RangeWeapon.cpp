#include "game/battle/weapons/RangeWeapon.h"

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"

REGISTER(Component, BattleEntityRangeWeaponBase);

void BattleEntityRangeWeaponBase::InitLogicTag() {
  BattleEntityWeaponBase::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::RangeWeapon);
}

void BattleEntityRangeWeaponBase::OnShow(Recyclable* userData) {
  BattleEntityWeaponBase::OnShow(userData);
  if (!weaponRootTrans) Log::Error("weaponRootTrans 未赋值，武器: {}", equipName);
  if (!muzzleTrans) Log::Error("muzzleTrans 未赋值，武器: {}", equipName);
  rangeWeaponInfo = &Tables::TbRangeActionInfo.Get(weaponBaseInfo->ActionDataKey.value_or(equipName));
  UnlockActions(weightedDataList, rangeWeaponInfo->RangeActionData, nullptr);
}
void BattleEntityRangeWeaponBase::OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) {
  BattleEntityWeaponBase::OnAttachTo(parent, at, userData);
  launchDirNormalized = GetNode().Forward();
  launchDir = launchDirNormalized * finalInitialSpeed;
}
void BattleEntityRangeWeaponBase::OnHide(bool isShutdown) {
  BattleEntityWeaponBase::OnHide(isShutdown);
  weightedDataList.Clear();
  curActionData = nullptr;
  customBullet.clear();
}
void BattleEntityRangeWeaponBase::OnUpdate(float elapsed, float realElapsed) {
  BattleEntityWeaponBase::OnUpdate(elapsed, realElapsed);
  if (!Time.paused) RotateToTarget(elapsed);
}
void BattleEntityRangeWeaponBase::AddWeaponAction(const std::string& actionAffix) {
  UnlockActions(weightedDataList, rangeWeaponInfo->RangeActionData, &actionAffix);
}

// ---- The next attack

void BattleEntityRangeWeaponBase::NextWeaponAction() {
  if (!actor || !actor->stateInfo) return;
  auto [action, bonus] = DrawAction(weightedDataList);
  if (!action) return;
  curActionData = action;
  SetBase(AttributeType::muzzleNumber, static_cast<float>(action->MuzzleNumber));
  SetBase(AttributeType::atkRadius, action->AttackRadius);
  SetBase(AttributeType::clipNumber, static_cast<float>(action->ClipNumber));
  SetBase(AttributeType::initialSpeed, action->InitialSpeed);
  SetBase(AttributeType::coolDown, action->CoolDown);
  SetBase(AttributeType::fireDelay, action->FireDelay);
  SetBase(AttributeType::dmgRatio, action->DmgRatio);
  SetBase(AttributeType::impact, action->Impact);

  finalMuzzleCount = AttributeInt(AttributeType::muzzleNumber);
  finalAttackRadius = Attribute(AttributeType::atkRadius);
  finalClipNumber = AttributeInt(AttributeType::clipNumber);
  finalInitialSpeed = static_cast<float>(AttributeInt(AttributeType::initialSpeed));
  finalWeaponAtk = AttributeInt(AttributeType::atk);
  finalCoolDown = std::max(Attribute(AttributeType::coolDown), 0.02f);
  finalStartDelay = action->StartDelay;
  finalFireDelay = Attribute(AttributeType::fireDelay);
  finalDmgRatio = std::max(Attribute(AttributeType::dmgRatio) + bonus, 0.f);
  finalImpact = Attribute(AttributeType::impact);
  finalPierceNumber = action->PierceNumber;
  finalPierceDmgRatio = action->PierceDmgRatio;
}

void BattleEntityRangeWeaponBase::CalculateActionInfo() {
  if (!actor || !curActionData) return;
  realFireTime = CalculateRealFireTime();
  realCoolDownTime = realFireTime + finalCoolDown;
  const BallisticType type = curActionData->BallisticType;
  enableTracking = type == BallisticType::DIRECT_TRACKING_NO_GRAVITY ||
                   type == BallisticType::PROJECTILE_TRACKING_NO_GRAVITY || type == BallisticType::TRACKING_ONLY;
  gravity = enableTracking ? 0 : curActionData->Gravity;
  if (SetsAttackRadius()) actor->SetAttackRadius(finalAttackRadius);
}

float BattleEntityRangeWeaponBase::CalculateRealFireTime() const {
  bool isVolley = finalMuzzleCount == 1 || (finalMuzzleCount > 1 && curActionData->MuzzleRandomType != LoopType::None);
  return finalStartDelay + (isVolley ? finalFireDelay * static_cast<float>(finalClipNumber - 1) : 0);
}
int BattleEntityRangeWeaponBase::FireTogetherCount() const {
  return finalMuzzleCount > 1 && curActionData->MuzzleRandomType == LoopType::All ? finalMuzzleCount : 1;
}

// ---- Attacks

// Enemies fire only at targets in their range, all others at any that they see.
void BattleEntityRangeWeaponBase::CheckAttack() {
  if (!actor->Visible() || Time.game <= nextFireTime || !IsBattleOn()) return;
  const EntityTargetable* target = actor->currentTarget.Get();
  if (actor->IsInImpact || !target || !target->Visible()) return;
  float distance = Distance(actor->FootPos(), target->FootPos()) - actor->ActorRadius - target->ActorRadius;
  if (actor->campType == CampType::Attacker && distance > finalAttackRadius) return;
  if (AngleCheck()) BeginAttack();
}

Task<> BattleEntityRangeWeaponBase::Attack(Ref<EntityTargetable> target) {
  co_await CancelWith(&attackCancel);
  AttackStart();
  if (!curActionData) co_return AttackEnd();
  if (!curActionData->ActionAffix.empty()) OnSpecialActionEvent.Send();
  AttackAsync(target);
  if (curActionData->WeaponAniName) Animator::PlayOn(&GetNode(), *curActionData->WeaponAniName);
  if (curActionData->ActorAniName && actor) actor->PlayAttackAni(*curActionData->ActorAniName, realFireTime, false);
  co_await Delay(realFireTime);
  AttackEnd();
}

void BattleEntityRangeWeaponBase::AttackEnd() {
  BattleEntityWeaponBase::AttackEnd();
  if (realFireTime > 0 && curActionData && curActionData->WeaponAniName && curActionData->ManualStopAni)
    Animator::PlayOn(&GetNode(), "Idle");
}

// ---- Firing

bool BattleEntityRangeWeaponBase::CanFire(LoopType order) const {
  if (finalMuzzleCount <= 0) {
    Log::Error("枪口数量为0 无法发射子弹");
    return false;
  }
  if (order == LoopType::None || EnumName(order).empty()) {
    Log::Error("MuzzleRandomType 配置错误");
    return false;
  }
  return true;
}

namespace {
// The muzzle of each shot, one after the other. Begins anew with each attack.
class MuzzleOrder {
 public:
  MuzzleOrder(LoopType type, int count) : type(type), count(count) {}
  int Next() {
    const int now = muzzle;
    switch (type) {
      case LoopType::Restart:
        muzzle = (muzzle + 1) % count;
        return now;
      case LoopType::Yoyo:
        muzzle += step;
        if (muzzle < 0 || muzzle >= count) {
          step = -step;
          muzzle = step > 0 ? 1 : count - 2;  // of a single muzzle: the places on both sides of it
        }
        return now;
      default:
        return Util::EngineRandom.Range(0, count);
    }
  }

 private:
  LoopType type;
  int count, muzzle = 0, step = 1;
};
}  // namespace

Task<> BattleEntityRangeWeaponBase::AttackAsync(Ref<EntityTargetable> target) {
  return FireShots(std::min(finalClipNumber, MaxBulletsPerAttack), curActionData->MuzzleRandomType,
                   [this, target](int index, int muzzleIndex) { CreateOneBullet(index, muzzleIndex, target.Get()); });
}

Task<> BattleEntityRangeWeaponBase::FireShots(int count, LoopType type, std::function<void(int, int)> fire) {
  co_await CancelWith(&attackCancel);
  const Config::RangeActionData& action = *curActionData;  // of this attack: the next one may draw another
  if (finalStartDelay > 0) co_await Delay(finalStartDelay);
  if (!CanFire(type)) co_return;
  MuzzleOrder order(type, finalMuzzleCount);
  const double begun = Time.game;
  for (int i = 0; i < count; i++) {
    const double due = begun + i * static_cast<double>(action.FireDelay);  // so that frames do not stretch a volley
    if (due > Time.game) co_await Delay(due - Time.game);
    if (type == LoopType::All)
      for (int muzzle = 0; muzzle < finalMuzzleCount; muzzle++) fire(i, muzzle);
    else
      fire(i, order.Next());
  }
}

Vec3 BattleEntityRangeWeaponBase::CalculateMuzzleOffset(int muzzleIndex) const {
  float place = static_cast<float>(muzzleIndex - finalMuzzleCount / 2) + (finalMuzzleCount % 2 ? 0 : 0.5f);
  return {place * curActionData->MuzzleInterval, 0, 0};
}

static Quat RandomTurn(Vec3 most) {
  float x = Util::EngineRandom.Range(-most.x, most.x), y = Util::EngineRandom.Range(-most.y, most.y),
        z = Util::EngineRandom.Range(-most.z, most.z);
  return Quat::FromEuler({x, y, z});
}

// An even spread covers its angle from one side to the other, or the whole circle.
Quat BattleEntityRangeWeaponBase::SpreadOf(int index) const {
  const Vec3 spread = curActionData->SpreadAngle;
  if (!curActionData->SpreadSwitch) return {};
  if (!curActionData->AverageSpread) return RandomTurn(spread);
  const auto clip = static_cast<float>(finalClipNumber), together = static_cast<float>(FireTogetherCount());
  auto yaw = [](float degrees) { return Quat::AngleAxis(degrees, {0, 1, 0}); };
  if (AlmostEqual(spread.y, 360)) return yaw(360 / clip / together * static_cast<float>(index - 1));
  const int gaps = RoundHalfEven(clip / together) - 1;
  const float step = gaps > 0 ? spread.y / static_cast<float>(gaps) : 0;
  return yaw(step * static_cast<float>(index) - spread.y / 2);
}

void BattleEntityRangeWeaponBase::CreateOneBullet(int index, int muzzleIndex, EntityTargetable* target) {
  if (!muzzleTrans) return Log::Error("muzzleTrans 为空，武器: {}", equipName);
  if (!actor || !curActionData) return;
  const Config::RangeActionData& action = *curActionData;
  const float speed = action.ControlByActor ? finalInitialSpeed : launchDir.Length();
  const Quat spread = SpreadOf(index), offset = RandomTurn(action.OffsetAngle);
  const Quat turn = Quat::LookRotation(muzzleTrans->Forward()) * spread * offset;
  const Vec3 place = muzzleTrans->WorldPosition() + muzzleTrans->WorldRotation() * CalculateMuzzleOffset(muzzleIndex);

  auto info = BattleEntityBulletInfo::Create({.weapon = this,
                                              .target = target,
                                              .attackerCampType = actor->campType,
                                              .firePos = place,
                                              .launchDir = turn.Forward() * speed,
                                              .gravity = gravity,
                                              .enableTracking = enableTracking,
                                              .trackingStrength = action.TrackingStrength,
                                              .trackingCurve = action.CustomTracking ? &trackingStrengthCurve : nullptr,
                                              .searchRadius = action.SearchRadius,
                                              .dmg = CalculateDmg(),
                                              .critDmg = CalculateCritDmg(),
                                              .critRate = CalculateCriticRate(),
                                              .impact = finalImpact,
                                              .pierceNumber = finalPierceNumber,
                                              .pierceDmgRatio = finalPierceDmgRatio,
                                              .action = &action,
                                              .damageType = WeaponDamageType,
                                              .switchPull = customAttributeDict.Get("switchPull") != 0});
  const std::string& bullet = customBullet.empty() ? action.BulletName : customBullet;
  GameEntities().ShowEntity<EntityLogic>(bullet, "Default", nullptr, std::move(info));
  Audio::PlayOneOf(action.FireSound, FireSoundPlace(place));
  if (action.MuzzleEffect) EntityParticleOnce::CreateParticle(*action.MuzzleEffect, place, turn.Forward());
}
