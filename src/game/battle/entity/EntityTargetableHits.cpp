// What a hit does to an actor: the way from its damage to lost health, death, and the stagger that follows.
#include "base/Contains.h"
#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "game/battle/entity/EntityImpulseSource.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/EnumMap.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowBaseWarning.h"
#include "game/config/AttributeType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameData.h"
#include "game/player/GameProgressData.h"

namespace {
// Each step rounds up, in 32-bit floats: balance depends on it.
void Multiply(int& damage, float factor) { damage = CeilToInt(static_cast<float>(damage) * factor); }

bool IsActive(ContractType type) {
  IContractController* contracts = IContractController::Current.Get();
  return contracts && contracts->IsContractActive(type);
}
IContract* Shown(ContractType type) { return IContractController::Current->GetContract(type); }

// Of two contracts that do the same, the stronger one when both are active. It does nothing without the weaker.
IContract* ActiveOf(ContractType weaker, ContractType stronger) {
  if (!IsActive(weaker)) return nullptr;
  return Shown(IsActive(stronger) ? stronger : weaker);
}

bool HasTag(const DamageInfo& hit, DamageTag tag) { return Contains(hit.DamageTags, tag); }

EntityActorStateInfo* StateOf(const Ref<EntityTargetable>& actor) { return actor ? actor->stateInfo.Get() : nullptr; }
}  // namespace

// ---- The hit

void EntityTargetable::TakeDamage(Pooled<DamageInfo> damageInfo) {
  if (!stateInfo || !Visible() || IsDead) return;
  const IBattleControl* battle = IBattleControl::Current.Get();
  if (!battle) return Log::Error("{} was hit outside of a battle", ActorName);
  if (battle->BattleStatusType == BattleStatusType::Prepare) return;
  DamageInfo& hit = *damageInfo;
  bool isTaken = false;
  Guarded("TakeDamage", [&] { isTaken = ProcessHit(hit); });
  // Even after an error the dead are removed: a wave ends with its last enemy.
  if (stateInfo && hp <= 0 && !hit.IsBlocked) IsDead = true;
  if (isTaken || IsDead) ImpactTest(hit.hitDir, hit.Impact);
  if (hit.IsBlocked) return;
  constexpr float readFor = 0.5f;  // seconds in which others may still read it
  RecyclePool::ReleaseLater(std::move(damageInfo), readFor);
}

static void BecomeCritical(DamageInfo& hit) {
  hit.Damage = hit.CritDmg;
  if (EntityActorStateInfo* attacker = StateOf(hit.Attacker)) attacker->OnCritHitCallback.Call(&hit);
}

// Thunder hurts more under the contract Electric. Returns whether it does.
static bool BecomeElectric(DamageInfo& hit) {
  if (!hit.IsOf(DamageTag::Thunder, DamageType::Thunder) || !IsActive(ContractType::Electric)) return false;
  const IContract* electric = Shown(ContractType::Electric);
  Multiply(hit.Damage, electric ? electric->ThunderDamagePercent() : 1.3f);
  return true;
}

// Returns whether the hit took effect. Any callback may heal, hide or hit this actor or another one.
bool EntityTargetable::ProcessHit(DamageInfo& hit) {
  const int hpBefore = hp;
  const Vec3 top = TopPos();
  if (hit.IsCritical) BecomeCritical(hit);
  const bool isElectric = BecomeElectric(hit);
  ApplyRatios(hit);
  if (!TellOfHit(hit)) return false;
  ApplyDefense(hit);
  if (!LoseHealth(hit)) return false;
  if (hp <= 0)
    Die(hit, hpBefore);
  else
    Hurt(hit);
  CheckContractPulseHitDown(hit);
  if (isElectric && hit.Damage > 0) hit.damageType = DamageType::Electric;  // at 0 it shows the sign of thunder
  if (IBattleControl* battle = IBattleControl::Current.Get()) battle->ShowDamageFloating(top, hit);
  return true;
}

// Tells both sides, which may change the hit. False when it was blocked, or the actor is gone.
bool EntityTargetable::TellOfHit(DamageInfo& hit) const {
  if (EntityActorStateInfo* attacker = StateOf(hit.Attacker)) attacker->OnHit(hit);
  if (stateInfo) stateInfo->OnBeHittedCallback.Call(&hit);
  return stateInfo && !hit.IsBlocked;
}

// And runs all that answers a loss. False when the actor is gone.
bool EntityTargetable::LoseHealth(DamageInfo& hit) {
  hp -= hit.Damage;
  if (hp <= 0) stateInfo->OnBeforeKillCallback.Call(&hit);
  if (hp > 0 && BuffLogic) BuffLogic->CheckDebuff(hit);
  CheckContractOverload(hit);
  CheckAttackedAggro(hit.Attacker.Get());
  if (defenderType == DefenderType::Base && hp > 0 && !IBattleControl::Current->IsBattleFinish()) ShowBaseWarning();
  OnAttacked.Call();
  if (stateInfo) stateInfo->OnHpStateChangeCallback.Call();
  if (!stateInfo) return false;
  stateInfo->Combat();
  if (hpBar) hpBar->UpdateHp(HpRatio());
  return true;
}

void EntityTargetable::ApplyRatios(DamageInfo& hit) const {
  for (DamageTag tag : hit.DamageTags) {
    const AttributeType ratio = Util::EnumMap::GetDamageRatioAttributeTypeByDamageTag(tag);
    if (ratio != AttributeType::None) Multiply(hit.Damage, 1 + (hit.Attacker ? hit.Attacker->GetAttribute(ratio) : 0));
  }
}

// Elements have defences of their own; the general one is for hits without any.
void EntityTargetable::ApplyDefense(DamageInfo& hit) const {
  for (ElementType element : hit.ElementType) {
    const AttributeType defense = Util::EnumMap::GetElementDefenseTypeByElementType(element);
    if (defense != AttributeType::None) Multiply(hit.Damage, 1 - GetAttribute(defense));
  }
  if (hit.ElementType.empty()) Multiply(hit.Damage, 1 - stateInfo->AttributeHolder->GetArmour());
  if (hit.Damage < 0) hit.Damage = 1;
}

void EntityTargetable::Die(DamageInfo& hit, int hpBefore) {
  IsDead = true;
  Audio::PlayOneOf(actorBaseInfo->DeadSound, FootPos());
  if (hit.Attacker && campType == CampType::Attacker) CountKill(hit, hpBefore);
  ForgetTarget();
  OnDeadEvent.Send(&hit);
  EntityHpBar::HideHpBar(hpBar.Get());
  hpBar = nullptr;
  if (EntityActorStateInfo* attacker = StateOf(hit.Attacker)) attacker->OnKillCallback.Call(&hit);
  if (stateInfo) stateInfo->OnBeKilledCallback.Call(&hit);
}

void EntityTargetable::ScreenShake(Vec3 direction) {
  if (const EntityImpulseSource* source = EntityImpulseSource::Current.Get()) source->GenerateImpulse(direction);
}

void EntityTargetable::CountKill(const DamageInfo& hit, int hpBefore) const {
  if (hit.Attacker->defenderType == DefenderType::Hero) ScreenShake(hit.hitDir);
  if (!GameData::IsValid()) return;
  GameProgressData& progress = Progress();
  if (hit.Attacker->ActorName.find("StageTrap") != std::string::npos)
    progress.AddTempData(TaskConditionType::StageTrapKill, 1);
  if (maxHp == hpBefore) progress.AddTempData(TaskConditionType::TotalFullHpKill, 1);
  if (hit.IsCritical) progress.AddTempData(TaskConditionType::TotalCritKill, 1);
}

void EntityTargetable::Hurt(DamageInfo& hit) {
  if (hit.damageType != DamageType::Fire)
    Audio::PlayOneOf(actorBaseInfo->HitSound, FootPos());  // burning actors are hit every second
  OnHurtEvent.Send(&hit);
}

// The rule WeaponAttacked answers hits of the hero only, BeAttacked those of any attacker.
void EntityTargetable::CheckAttackedAggro(EntityTargetable* attacker) {
  if (!aggroLogic || !attacker || !attacker->CanBeTarget) return;
  if (!Contains(allTargetInRange, attacker)) return;
  Aggro aggro = Aggro::None;
  if (attacker->defenderType == DefenderType::Hero && aggroLogic->CheckNewAggro(Aggro::WeaponAttacked))
    aggro = Aggro::WeaponAttacked;
  else if (aggroLogic->CheckNewAggro(Aggro::BeAttacked))
    aggro = Aggro::BeAttacked;
  else
    return;
  lastTarget = currentTarget;
  currentTarget = attacker;
  aggroLogic->SetAggro(aggro);
  TargetChanged();
}

void EntityTargetable::DirectDead() {
  if (IsDead) return;
  IsDead = true;
  Dead();
}

void EntityTargetable::Dead() {
  if (actorBaseInfo->DeadEffect && !actorBaseInfo->DeadEffect->empty())
    ShowEffectOnce(*actorBaseInfo->DeadEffect, TargetPos(), nullptr);
  GameEntities().HideEntity(this);
}

// ---- Contracts

void EntityTargetable::CheckContractOverload(DamageInfo& hit) {
  if (hit.damageType == DamageType::OverLoad || hit.damageType == DamageType::OverLoading) return;
  IContract* contract = ActiveOf(ContractType::OverLoad, ContractType::OverLoading);
  if (contract && contract->CheckCondition(*this, hit)) contract->CastContract(hit.Attacker.Get(), *this);
}

void EntityTargetable::CheckContractPulseHitDown(DamageInfo& hit) {
  if (campType == CampType::Defender || !(HasTag(hit, DamageTag::Action) || HasTag(hit, DamageTag::TowerAction)))
    return;
  if (IContract* contract = ActiveOf(ContractType::Pulse, ContractType::FlowPulse)) contract->CheckHitDown(*this, hit);
}

void EntityTargetable::CheckContractPulse() {
  constexpr double interval = 2;  // seconds of real time between two pulses of one actor
  if (campType == CampType::Defender || CurrentImpactLevel != 4 || isPulseTriggerd) return;
  if (Time.real - lastPulseTime < interval) return;
  IContract* contract = ActiveOf(ContractType::Pulse, ContractType::FlowPulse);
  if (!contract || !contract->CheckCondition(*this)) return;
  lastPulseTime = Time.real;
  isPulseTriggerd = true;
  contract->CastContract(BattleHero(), *this);
}

// ---- Staggering

namespace {
struct Stagger {
  float shortest, longest;  // seconds on top of impactTime
  float force;              // metres a second
  ControlType control = ControlType::Normal;
};
constexpr Stagger staggers[] = {{0.1f, 0.3f, 0},
                                {0.015f, 0.02f, 6.85f},
                                {0.2f, 0.3f, 8.2f, ControlType::Knockback},
                                {0.2f, 0.3f, 8.5f, ControlType::Knockup}};
}  // namespace

int EntityTargetable::ImpactLevel(float impact) const {
  const float effective =
      impact - static_cast<float>(stateInfo->AttributeHolder->GetAttValue(AttributeType::impactResistance));
  return effective < impactLevel1 ? 1 : effective < impactLevel2 ? 2 : effective < impactLevel3 ? 3 : 4;
}

// A stronger stagger replaces a weaker one, but what staggers already is not thrown. The dead are removed when they
// have fallen. Those that don't fall are removed at once, buildings too: the wave may end now, and only removed ones
// are rebuilt.
void EntityTargetable::ImpactTest(Vec3 direction, float impact) {
  if (!stateInfo) return;
  const int level = ImpactLevel(impact);
  const bool isFrozen = stateInfo->CurrentControlType <= ControlType::Freeze;
  const bool canFall = !IsStatic() && !isFrozen && (level > 1 || IsInImpact);
  if (IsDead && !canFall) return Dead();
  if (isFrozen) return;
  if (!IsInImpact || (level > CurrentImpactLevel && level < 4)) return BeginImpact(level, direction.Normalized());
  if (IsDead && level == 4) leftImpactTime = 0;  // removed in the next update
}

void EntityTargetable::BeginImpact(int level, Vec3 direction) {
  const Stagger& stagger = staggers[level - 1];
  CurrentImpactLevel = level;
  leftHitbackTime = impactTime + Util::EngineRandom.Range(stagger.shortest, stagger.longest);
  leftImpactTime = leftHitbackTime + (level == 4 ? flyTime : 0);
  IsInImpact = true;
  if (level > 1) thisHitbackForce = direction * stagger.force;
  EndControl();
  if (stateInfo && stagger.control != ControlType::Normal) stateInfo->AddControlType(stagger.control);
  HurtColorAni();
  if (level == 3) PlayHurtAni();
  if (level == 4) PlayModelFly();
}

void EntityTargetable::EndControl() {
  for (ControlType type : {ControlType::Knockup, ControlType::Knockback})
    if (stateInfo) stateInfo->RemoveControlType(type);
}

void EntityTargetable::UpdateImpact(float deltaTime) {
  if (!IsInImpact) return;
  if (CurrentImpactLevel >= 2) {
    leftHitbackTime -= deltaTime;
    if (leftHitbackTime > 0) {
      UpdateHitBack(deltaTime);
    } else {
      CheckContractPulse();
      StopMove(StopMoveTag::HitBack);
      ResumeMove(StopMoveTag::Attack);
      ResumeMove(StopMoveTag::Nav);
    }
  }
  leftImpactTime -= deltaTime;
  if (leftImpactTime > 0 || !stateInfo) return;
  IsInImpact = false;
  EndControl();
  if (IsDead) return Dead();
  isPulseTriggerd = false;
  ResumeMove(StopMoveTag::HitBack);
}

void EntityTargetable::HurtColorAni() {
  if (hurtEffect) hurtEffect->Hurt(campType == CampType::Defender ? 0 : 0.1f);
}

void EntityTargetable::PlayHurtAni() {
  if (AttachedWeapon) CancelWeaponAttack(*AttachedWeapon);
}

void EntityTargetable::PlayModelFly() {
  if (!modelTrans) return;
  const float height = Util::EngineRandom.Range(2.f, 3.f), seconds = Util::EngineRandom.Range(0.3f, 0.4f);
  Tween::Along({*modelTrans, "at"}, {{}, {0, height, 0}, {}}, seconds).SetEase(Ease::Linear);
}
