#include "game/battle/buffs/BuffBase.h"

#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"

Pooled<EntityBuffInfo> EntityBuffInfo::Create(EntityTargetable* attacker, EntityTargetable* target,
                                              std::string_view buffName) {
  auto info = RecyclePool::Take<EntityBuffInfo>();
  info->attacker = attacker;
  info->target = target;
  info->buffName = buffName;
  return info;
}
void EntityBuffInfo::Clear() {
  attacker = target = nullptr;
  buffName.clear();
  data.reset();
}

void BuffBase::OnShow(Recyclable* userData) {
  EntityLogic::OnShow(userData);
  const auto* info = dynamic_cast<EntityBuffInfo*>(userData);
  if (!info || !info->target) return RemoveBuff();
  Actor = info->target;
  buffName = info->buffName;
  GetNode().SetWorldPosition(Actor->FootPos());
  ApplyBuff(info->attacker.Get(), info->data);
}

void BuffBase::ApplyBuff(EntityTargetable* caster, const std::any&) {
  _caster = caster;
  BaseAtk = caster ? caster->GetAttributeInt(AttributeType::atk, 1) : 1;
  LeftDuration = duration;
  if (!std::exchange(isAdded, true)) OnBuffAdd();
  CurrentStack = std::max(CurrentStack, std::min(CurrentStack + onceAddStack, CalculateMaxStack()));
  OnBuffAddEvent.Send(this);
}

void BuffBase::OnBuffAdd() {
  if (!buffParticleName.empty())
    buffParticleEntityId = EntityParticleLoop::CreateParticleAndAttach(buffParticleName, {}, 1, *this);
}

void BuffBase::RemoveBuff() { GameEntities().HideEntity(this); }

// Every end of a buff comes here: it runs out, its actor is hidden, or it is removed.
void BuffBase::OnHide(bool isShutdown) {
  EntityLogic::OnHide(isShutdown);
  if (IsTriggering) OnDebuffTriggerOff();
  if (isAdded) OnBuffRemove();
  if (Actor && Actor->stateInfo)
    for (const auto& modifier : modifiers) Actor->stateInfo->AttributeHolder->RemoveByModifier(*modifier);
  modifiers.clear();
  EntityParticleLoop::HideParticle(std::exchange(buffParticleEntityId, 0));
  if (Actor && Actor->BuffLogic) Actor->BuffLogic->RemoveBuff(buffName);
  Actor = _caster = nullptr;
  isAdded = false;
  CurrentStack = 0;
  LeftInterval = 0;
}

void BuffBase::OnUpdate(float elapsed, float) {
  if (Time.paused) return;
  LeftDuration -= elapsed;
  if (LeftDuration <= 0) return RemoveBuff();
  if (canTrigger && !IsTriggering && LeftInterval >= 0) {
    LeftInterval -= elapsed;
    if (LeftInterval <= 0) {
      LeftInterval = triggerInterval;
      TriggerDebuff();
    }
  }
  if (IsTriggering) {
    LeftTriggerDuration -= elapsed;
    if (LeftTriggerDuration <= 0) OnDebuffTriggerOff();
  }
  if (Available()) UpdateBuff(elapsed);  // a trigger may have killed the actor
}

void BuffBase::TriggerDebuff() {
  OnDebuffTriggerOn();
  if (IsTriggering && !isContinuousTrigger) OnDebuffTriggerOff();
}

void BuffBase::OnDebuffTriggerOn() {
  IsTriggering = true;
  LeftTriggerDuration = triggerDuration;
  EntityParticleLoop::HideParticle(std::exchange(triggerParticleEntityId, 0));
  if (!triggerParticleName.empty() && Actor && Actor->Visible())
    triggerParticleEntityId = EntityParticleOnce::CreateParticle(triggerParticleName, Actor->FootPos(), {}, 1, this);
}

void BuffBase::OnDebuffTriggerOff() {
  IsTriggering = false;
  if (isContinuousTrigger) EntityParticleLoop::HideParticle(std::exchange(triggerParticleEntityId, 0));
}

void BuffBase::Modify(AttributeType type, AlgorithmType how, float value) {
  if (!Actor || !Actor->stateInfo) return;
  modifiers.push_back(AttributeModifierInfo::Create(type, how, value, AssetName() + std::to_string(Id())));
  Actor->stateInfo->AttributeHolder->AddByModifier(*modifiers.back());
}

void BuffBase::Hit(DamageType type, EntityTargetable* attacker, int damage, DamageTag tag) {
  if (!Actor) return;
  auto hit = DamageInfo::Create(nullptr, Actor.Get());
  hit->Attacker = attacker;
  hit->Damage = damage;
  hit->damageType = type;
  if (tag != DamageTag::None) hit->DamageTags.push_back(tag);
  Actor->TakeDamage(std::move(hit));
}
