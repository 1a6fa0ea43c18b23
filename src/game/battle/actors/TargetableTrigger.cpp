#include "game/battle/actors/TargetableTrigger.h"

#include "base/Random.h"
#include "engine/Node.h"
#include "engine/navigation/Walkers.h"

REGISTER(Component, TargetableTrigger);

void TargetableTrigger::Enabled() {
  targetable = GetNode().GetInParents<EntityTargetable>();
  capsuleCollider = GetNode().Get<CapsuleCollider>();
  if (!targetable || !capsuleCollider) return Log::Error("Targetable Trigger error:{}", GetNode().Path());
  tempTime = static_cast<float>(Util::EngineRandom.Fraction()) * updateInterval;  // not all look in the same frame
  targetable->AddTargetableTrigger(*this);
  if (auto* walker = targetable->GetNode().Get<Walker>()) {
    walker->Agent().radius = capsuleCollider->radius * 0.8f;  // they may squeeze past each other
    walker->Agent().height = capsuleCollider->height;
  }
}

void TargetableTrigger::UpdateSight(float elapsed, float) {
  tempTime += elapsed;
  if (tempTime < updateInterval || !targetable) return;
  tempTime = 0;
  CalculateVisibleTargets();
}

void TargetableTrigger::CalculateVisibleTargets() {
  EntityTargetable* near[300];
  const CampType others = targetable->campType == CampType::Attacker ? CampType::Defender : CampType::Attacker;
  const int count = EntityTargetable::Near(GetNode().WorldPosition(), sightRadius, near, others);
  targetable->ClearTargets();
  for (int i = 0; i < count; i++)
    if (Sees(*near[i])) targetable->AddTarget(*near[i]);
}

// The line of sight comes last: it costs most.
bool TargetableTrigger::Sees(const EntityTargetable& other) const {
  const EntityTargetable& own = *targetable;
  if (other.campType == own.campType || !other.IsFighting()) return false;
  const TargetType asked = other.actorBaseInfo->AttackedTargetType;
  if ((asked & own.actorBaseInfo->TargetType) != asked) return false;
  constexpr uint32_t Opaque = MaskOf(static_cast<int>(Layer::ground)) | MaskOf(static_cast<int>(Layer::wall));
  return !Physics::World().IsLineBlocked(own.TargetPos(), other.TargetPos(), {Opaque});
}
