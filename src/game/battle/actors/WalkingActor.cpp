#include "game/battle/actors/WalkingActor.h"

#include <algorithm>
#include <stdexcept>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Tween.h"
#include "game/battle/entity/BattleEntityAttackerInfo.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/config/AttributeType.h"

// ---- Being shown

void WalkingActor::OnInit(Recyclable* userData) {
  EntityTargetable::OnInit(userData);
  walker = GetNode().Get<Walker>();
  mAnimator = GetNode().GetInChildren<Animator>();
  if (!walker) throw std::runtime_error(AssetName() + " needs a Walker component");
}

void WalkingActor::OnShow(Recyclable* userData) {
  const auto* info = dynamic_cast<BattleEntityAttackerInfo*>(userData);
  if (!info) throw std::runtime_error("BattleEntityAttackerInfo is null.");
  GetNode().SetWorldPosition(info->bornPos);
  GetNode().SetWorldRotation(info->bornRot);
  controlSpeedRatio = 1;
  Agent().avoidancePriority = Util::EngineRandom.Range(40, 100);
  Agent().Place(info->bornPos);
  Agent().SetFacing(info->bornRot.Euler().y);
  Agent().isStopped = false;
  Agent().turns = true;
  Agent().SetEnabled(true);
  _lastTargetPosition = {};
  _lastPathUpdateTime = Time.game;
  EntityTargetable::OnShow(userData);
  SetMoveSpeed();
  if (mAnimator) mAnimator->SetBool("Move", true);
}

void WalkingActor::OnHide(bool isShutdown) {
  StopTagList.clear();
  Agent().SetEnabled(false);
  Freeze(false);
  EntityTargetable::OnHide(isShutdown);
}

bool WalkingActor::Teleport(Vec3 position) {
  std::optional<Vec3> ground = SceneNavigation::Ground().Nearest(position, 2);
  if (position == Vec3{} || !ground) return false;
  GetNode().SetWorldPosition(*ground);
  Agent().Place(*ground);
  if (currentTarget) Agent().SetDestination(currentTarget->FootPos());
  return true;
}

// ---- The way

void WalkingActor::OnUpdate(float elapsed, float realElapsed) {
  EntityTargetable::OnUpdate(elapsed, realElapsed);
  // Following a target that walks away would carry a blow out of the sign that announces it.
  const bool isBlowAnnounced = !Agent().turns && AttachedWeapon && AttachedWeapon->IsAttacking;
  if (!Time.paused && !IsDead && !IsInImpact && !isBlowAnnounced && currentTarget && currentTarget->Visible())
    UpdatePath(elapsed);
}

// Chooses a new path when the target has moved, and once or twice a second if the old one is no good.
void WalkingActor::UpdatePath(float elapsed) {
  const EntityTargetable& target = *currentTarget;
  const bool isStatic = target.IsStatic();
  const bool hasMoved = Distance(_lastTargetPosition, target.FootPos()) > (isStatic ? 0.1f : 0.5f);
  if (!hasMoved && CheckAttackCondition()) return Stand(elapsed);
  if (mAnimator) mAnimator->SetBool("Move", true);
  ResumeMove(StopMoveTag::Nav);
  if (!hasMoved && Time.game - _lastPathUpdateTime < (isStatic ? 1 : 0.5)) return;

  constexpr float FarOff = 3;  // metres from the target at which a destination is no good any more
  if (Agent().Status() == PathStatus::Partial || Agent().IsPathStale() || Agent().Velocity() == Vec3{})
    SetDestination(CalculateBackPosition(target));  // this side may be blocked
  else if (hasMoved || Distance(Agent().Destination(), target.FootPos()) > FarOff)
    SetDestPos(target);
  Remember(target);
}
void WalkingActor::Remember(const EntityTargetable& target) {
  _lastPathUpdateTime = Time.game;
  _lastTargetPosition = target.FootPos();
}
void WalkingActor::TurnTo(const EntityTargetable& target) {
  SetDestPos(target);
  Remember(target);
}

void WalkingActor::Stand(float elapsed) {
  StopMove(StopMoveTag::Nav);
  const Vec3 way = (_lastTargetPosition - FootPos()).OnGround();
  const Quat facing = RotateTowards(GetNode().WorldRotation(), Quat::LookRotation(way), Agent().angularSpeed * elapsed);
  GetNode().SetWorldRotation(facing);
  Agent().SetFacing(facing.Euler().y);
  if (mAnimator) mAnimator->SetBool("Move", false);
}

bool WalkingActor::CheckAttackCondition() const {
  constexpr float Standing = 0.1f;  // metres a second
  return currentTarget && Agent().Velocity().Length() < Standing && IsInReach(*currentTarget);
}
bool WalkingActor::IsInReach(const EntityTargetable& target) const {
  return AttackRadius >= Distance(FootPos(), target.FootPos()) - ActorRadius - target.ActorRadius;
}

static Vec3 OnGroundNear(Vec3 point, Vec3 otherwise) {
  return SceneNavigation::Ground().Nearest(point, 5).value_or(otherwise);
}
static Vec3 Turned(Vec3 way, float degrees) { return Quat::AngleAxis(degrees, {0, 1, 0}) * way; }

Vec3 WalkingActor::SetDestPos(const EntityTargetable& target) {
  const float touching = ActorRadius + target.ActorRadius;
  const float distance = touching + (AttackRadius - touching) * std::sqrt(Util::EngineRandom.Float());
  const Vec3 place = target.FootPos() + Turned({0, 0, distance}, Util::EngineRandom.Range(0.f, 360.f));
  const Vec3 point = OnGroundNear(place, place);
  SetDestination(point);
  return point;
}
Vec3 WalkingActor::CalculateBackPosition(const EntityTargetable& target) const {
  const Vec3 back = (FootPos() - target.FootPos()).Normalized() * (target.ActorRadius + AttackRadius);
  return OnGroundNear(target.FootPos() + Turned(back, Util::EngineRandom.Range(90.f, 270.f)), target.FootPos());
}
void WalkingActor::SetDestination(Vec3 point) {
  if (!AlmostEqual(point, Agent().Destination())) Agent().SetDestination(point);
}

// ---- Speed, and what holds it up

void WalkingActor::SetMoveSpeed() { Agent().speed = controlSpeedRatio * GetAttribute(AttributeType::moveSpeed); }
void WalkingActor::SetAttackRadius(float atkRadius) {
  EntityTargetable::SetAttackRadius(atkRadius);
  Agent().stoppingDistance = AttackRadius;
}

void WalkingActor::StopMove(StopMoveTag stopTag) {
  if (!Agent().IsEnabled() || Agent().isStopped) return;
  StopTagList.push_back(stopTag);
  Agent().isStopped = true;
  if (stateInfo) stateInfo->SetIsMove(false);
}
void WalkingActor::ResumeMove(StopMoveTag stopTag) {
  if (!Agent().IsEnabled() || !Agent().isStopped || !std::erase(StopTagList, stopTag)) return;
  if (StopTagList.empty()) Agent().isStopped = false;
  if (stateInfo) stateInfo->SetIsMove(true);
}

void WalkingActor::PlayAttackAni(const std::string& aniName, float attackTime, bool isLockRotate) {
  if (mAnimator) mAnimator->Play(aniName);
  StopMove(StopMoveTag::Attack);
  Agent().turns = !isLockRotate;
  EndAttackAni(attackTime);
}
Task<> WalkingActor::EndAttackAni(float attackTime) {
  co_await Delay(attackTime);
  ResumeMove(StopMoveTag::Attack);
  Agent().turns = true;
}

// Along the ground, or back onto it.
void WalkingActor::UpdateHitBack(float deltaTime) {
  if (!Agent().IsEnabled()) return;
  const float step = thisHitbackForce.Length() * deltaTime;
  const std::optional<Vec3> ahead = SceneNavigation::Ground().Nearest(FootPos() + thisHitbackForce * deltaTime, 2);
  const Vec3 way = (ahead ? *ahead : OnGroundNear(FootPos(), FootPos())) - FootPos();
  const float length = std::min(step, way.Length());
  if (ahead || length > 0.01f) Agent().Move(way.Normalized() * length);
}

void WalkingActor::PlayHurtAni() {
  EntityTargetable::PlayHurtAni();
  if (mAnimator) mAnimator->SetTrigger("Hurt");
}
void WalkingActor::PlayModelFly() {
  EntityTargetable::PlayModelFly();
  if (mAnimator) mAnimator->Play(IsDead ? "Die" : "Fly");
}

void WalkingActor::OnControlTypeChange(ControlType controlType) {
  if (IsDead) return;
  const bool holds = Holds(controlType);
  const bool throws = controlType == ControlType::Knockup || controlType == ControlType::Knockback;
  if (holds && !isFrozen && controlType == ControlType::Electrify && modelTrans) {
    Tween::KillAllOf(*modelTrans, true);
    Tween::Shake({*modelTrans, "at"}, Vec3{0.1f, 0, 0.1f}, 0.8f, 20);
  }
  Freeze(holds);
  controlSpeedRatio = holds || throws ? 0.f : 1.f;
  SetMoveSpeed();
}
void WalkingActor::Freeze(bool frozen) {
  if (std::exchange(isFrozen, frozen) == frozen || !mAnimator) return;
  mAnimator->speed = frozen ? 0.f : 1.f;
  if (frozen) return;
  if (modelTrans) Tween::KillAllOf(*modelTrans, true);
  mAnimator->Rebind();
}
