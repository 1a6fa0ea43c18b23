#include "game/battle/actors/ActorAggroLogic.h"

#include <algorithm>
#include <stdexcept>

#include "base/Random.h"

namespace {
const bool isAggroSet = CreateAggroLogic.Set(
    [](EntityTargetable& actor) -> Pooled<IActorAggro> { return ActorAggroLogic::Create(actor.ActorName); });

constexpr std::pair<Aggro, DefenderType> Defenders[] = {
    {Aggro::TargetHero, DefenderType::Hero},   {Aggro::TargetArmy, DefenderType::Army},
    {Aggro::TargetTower, DefenderType::Tower}, {Aggro::TargetObstacle, DefenderType::Obstacle},
    {Aggro::TargetBase, DefenderType::Base},   {Aggro::TargetNoCombatBuild, DefenderType::NoCombatBuild}};
constexpr std::pair<Aggro, EnemyType> Enemies[] = {
    {Aggro::AimFighter, EnemyType::Fighter},    {Aggro::AimBower, EnemyType::Bower},
    {Aggro::AimDasher, EnemyType::Striker},     {Aggro::AimSiege, EnemyType::Siege},
    {Aggro::AimAssassin, EnemyType::Assassin},  {Aggro::AimAir, EnemyType::Air},
    {Aggro::AimAirDash, EnemyType::AirStriker}, {Aggro::AimHealer, EnemyType::Healer}};

// The first candidate that fits and has the lowest score.
template <class Score, class Fits>
EntityTargetable* Best(const ActorAggroLogic::Targets& candidates, Score&& score, Fits&& fits) {
  EntityTargetable* best = nullptr;
  float lowest = 0;
  for (const Ref<EntityTargetable>& candidate : candidates) {
    if (!candidate || !fits(*candidate)) continue;
    const float value = score(*candidate);
    if (!best || value < lowest) {
      best = candidate.Get();
      lowest = value;
    }
  }
  return best;
}
bool Anybody(const EntityTargetable&) { return true; }
auto DistanceFrom(Vec3 place) {
  return [place](const EntityTargetable& t) { return (t.TargetPos() - place).SquaredLength(); };
}
}  // namespace

Pooled<ActorAggroLogic> ActorAggroLogic::Create(const std::string& actorName) {
  auto logic = RecyclePool::Take<ActorAggroLogic>();
  if (const Config::ActorAggroData* row = Tables::TbActorAggroData.GetOrDefault(actorName))
    logic->rules = row->AggroData;
  std::ranges::sort(logic->rules, {}, &Config::AggroBean::Priority);
  return logic;
}

const Config::AggroBean* ActorAggroLogic::GetAggroBean(Aggro aggro) const {
  auto found = std::ranges::find(rules, aggro, &Config::AggroBean::AggroType);
  return found == rules.end() ? nullptr : &*found;
}

bool ActorAggroLogic::CheckNewAggro(Aggro aggro) {
  const Config::AggroBean *wanted = GetAggroBean(aggro), *current = CurrentAggroBean();
  return wanted && (!current || wanted->Priority < current->Priority);
}

EntityTargetable* ActorAggroLogic::GetAggroTarget(EntityTargetable& actor, Targets& candidates) {
  std::erase_if(candidates, [](const Ref<EntityTargetable>& t) { return !t || !t->Visible() || !t->CanBeTarget; });
  for (const Config::AggroBean& rule : rules) {
    if (rule.AggroType == Aggro::None || rule.AggroType == Aggro::BeAttacked || rule.AggroType == Aggro::WeaponAttacked)
      continue;  // these wait for a hit
    EntityTargetable* target = GetAggroTargetByAggroType(actor, candidates, rule.AggroType);
    if (!target) continue;
    CurrentAggroType = rule.AggroType;
    return target;
  }
  return nullptr;
}

EntityTargetable* ActorAggroLogic::GetAggroTargetByAggroType(const EntityTargetable& actor, const Targets& candidates,
                                                             Aggro aggroType) {
  if (candidates.empty()) return nullptr;
  auto nearest = DistanceFrom(actor.TargetPos());
  for (const auto& [aggro, kind] : Defenders)
    if (aggro == aggroType) return Best(candidates, nearest, [&](auto& t) { return t.defenderType == kind; });
  for (const auto& [aggro, kind] : Enemies)
    if (aggro == aggroType) return Best(candidates, nearest, [&](auto& t) { return t.enemyType == kind; });
  switch (aggroType) {
    case Aggro::Random:
      return Util::EngineRandom.RandomList(candidates).Get();
    case Aggro::HpHigh:
      return Best(candidates, [](auto& t) { return -t.HpRatio(); }, Anybody);
    case Aggro::HpLow:
      return Best(candidates, [](auto& t) { return t.HpRatio(); }, Anybody);
    case Aggro::DistanceFar:
      return GetAggroTargetByDistanceFar(actor.TargetPos(), candidates);
    case Aggro::DistanceNear:
      return GetAggroTargetByDistanceNear(actor.TargetPos(), candidates);
    case Aggro::AttackTypeMelee:
      return Best(candidates, nearest, [](auto& t) { return t.attackType == AttackType::Melee; });
    case Aggro::AttackTypeRange:
      return Best(candidates, nearest, [](auto& t) { return t.attackType == AttackType::Range; });
    case Aggro::MoveTypeGround:
      return Best(candidates, nearest, [](auto& t) { return t.actorBaseInfo->MoveType == MoveType::Ground; });
    case Aggro::MoveTypeFloat:
      return Best(candidates, nearest, [](auto& t) { return t.actorBaseInfo->MoveType == MoveType::Float; });
    case Aggro::None:
      Log::Error("GetAggroTargetByAggroType None不应该有");
      return nullptr;
    case Aggro::BeAttacked:
      Log::Error("GetAggroTargetByAggroType BeAttacked不应该在这里处理");
      return nullptr;
    case Aggro::WeaponAttacked:
      return nullptr;
    default:
      throw std::out_of_range("aggroType");
  }
}

EntityTargetable* ActorAggroLogic::GetAggroTargetByDistanceNear(Vec3 from, const Targets& candidates) {
  return Best(candidates, DistanceFrom(from), Anybody);
}
EntityTargetable* ActorAggroLogic::GetAggroTargetByDistanceFar(Vec3 from, const Targets& candidates) {
  return Best(candidates, [distance = DistanceFrom(from)](auto& t) { return -distance(t); }, Anybody);
}

ActorAggroLogic::Targets ActorAggroLogic::GetTargetsByDistanceNear(const EntityTargetable& actor,
                                                                   const Targets& candidates, size_t count) {
  if (count >= candidates.size()) return candidates;
  Targets nearest = candidates;
  std::erase(nearest, nullptr);
  std::ranges::sort(nearest, {}, [distance = DistanceFrom(actor.TargetPos())](const auto& t) { return distance(*t); });
  if (nearest.size() > count) nearest.resize(count);
  return nearest;
}
