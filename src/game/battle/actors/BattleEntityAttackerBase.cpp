#include "game/battle/actors/BattleEntityAttackerBase.h"

#include "engine/Node.h"
#include "game/battle/actors/ActorAggroLogic.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/config/Actor.h"
#include "game/config/AttributeType.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"

REGISTER(Component, BattleEntityAttackerBase);
REGISTER(Component, TestAttacker);

namespace {
BattleControl& Battle() { return *BattleControl::Instance; }
}  // namespace

bool BattleEntityAttackerBase::IsEndlessMode() {
  return BattleControl::Instance && Battle().CurStageType == StageType::Endless;
}

void BattleEntityAttackerBase::InitLogicTag() {
  WalkingActor::InitLogicTag();
  logicTag.AddMainTag(MainEntityTypeTag::Character);
  logicTag.AddSubTag(SubEntityTypeTag::Attacker);
}

void BattleEntityAttackerBase::InitProperty() {
  WalkingActor::InitProperty();
  const BattleRunData& run = Run();
  ::EntityAttributeHolder& attributes = *stateInfo->AttributeHolder;
  attributes.AddAttribute(AttributeType::hp, AlgorithmType::times, run.CalcHpRatio(), "StageWave");
  attributes.AddAttribute(AttributeType::atk, AlgorithmType::times, run.CalcDmgRatio(), "StageWave");
}

void BattleEntityAttackerBase::OnShow(Recyclable* userData) {
  WalkingActor::OnShow(userData);
  enemyInfo = Tables::TbEnemyExpWeight.GetOrDefault(ActorName);
  if (BattleControl::Instance) {
    Battle().AddEnemyToDict(Id(), *this);
    Agent().SetDestination(Battle().CampBasePos);
  }
  ShowParticle();
}
void BattleEntityAttackerBase::OnHide(bool isShutdown) {
  if (BattleControl::Instance) Battle().RemoveEnemyFromDict(Id());
  WalkingActor::OnHide(isShutdown);
}

void BattleEntityAttackerBase::ShowParticle() {
  const Node* point = GetNode().Find("fxpoint");
  EntityParticleOnce::CreateParticle("fx_once_enemyshow", FootPos(), {}, point ? point->Scale().x : 1, this);
}

bool BattleEntityAttackerBase::Teleport(Vec3 position) {
  const bool hasMoved = WalkingActor::Teleport(position);
  if (hasMoved) ShowParticle();
  return hasMoved;
}

void BattleEntityAttackerBase::OnUpdate(float elapsed, float realElapsed) {
  WalkingActor::OnUpdate(elapsed, realElapsed);
  const bool isHeroGone =
      IsEndlessMode() && (!Battle().playerHero || !Battle().playerHero->Visible() || Battle().playerHero->IsDead);
  if (isHeroGone) currentTarget = nullptr;  // before its weapon is updated
  if (BattleControl::Instance && currentTarget && !IsDead) BreakThrough();
}

// Fences can close every way to its target. Then it attacks the nearest that it can get to: some kinds never choose one
// by themselves, and would stand at the end of their way for ever.
void BattleEntityAttackerBase::BreakThrough() {
  const bool isShutOut = Agent().Status() == PathStatus::Partial && !IsInReach(*currentTarget);
  if (!isShutOut || currentTarget->defenderType == DefenderType::Obstacle) return;
  constexpr float Beside = 2;  // metres from the middle of a fence
  const NavigationGround& ground = SceneNavigation::Ground();
  const int region = ground.RegionOf(FootPos());
  ActorAggroLogic::Targets fences;
  for (const auto& [id, building] : Battle().TowerDicts())
    if (building && building->Visible() && building->defenderType == DefenderType::Obstacle &&
        ground.Nearest(building->FootPos(), Beside, region))
      fences.push_back(building);
  EntityTargetable* fence = ActorAggroLogic::GetAggroTargetByDistanceNear(TargetPos(), fences);
  if (!fence) return;
  currentTarget = fence;
  TurnTo(*fence);
}

void BattleEntityAttackerBase::TargetChanged() {
  if (!BattleControl::Instance) return;
  if (currentTarget) return TurnTo(*currentTarget);
  EntityTargetable* other = IsEndlessMode() ? Battle().playerHero.Get() : Battle().baseCamp.Get();
  if (!other || !other->Visible() || other->IsDead) return IsEndlessMode() ? TurnTo(*this) : void();
  currentTarget = other;
  if (IsEndlessMode()) return TurnTo(*other);
  if (lastTarget != other) SetDestPos(*other);
}

// Removed even if its drops fail: the wave waits for it.
void BattleEntityAttackerBase::Dead() {
  Guarded("Death of " + ActorName, [this] { HandleDeath(FootPos()); });
  WalkingActor::Dead();
}
void BattleEntityAttackerBase::HandleDeath(Vec3 place) {
  if (BattleControl::Instance) {
    const float exp = Battle().GetExpByEnemyId(ActorName);
    if (exp > 0) CreateLoot("Loot_expsmall", exp, place, false);
    Battle().HandleEnemyDeath(ActorName, place, enemyInfo && enemyInfo->IsBoss);
  }
  OnEnemyDeadEvent.Send(place);
  Progress().AddTempData(TaskConditionType::TotalKill, 1);
}
