// Steps that show objects of a battle without its rules.
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "framework/Script.h"
#include "game/battle/bullets/TestArrow.h"
#include "game/battle/entity/EntityLoader.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/common/GameConstant.h"

namespace {
void Put(const std::string& name, Vec3 place, std::optional<float> degrees) {
  Node* object = Content::Spawn(name);
  if (!object) FailStep("there is no object '{}'", name);
  object->SetActive(false);  // walkers start where they are enabled
  object->SetWorldPosition(place);
  if (degrees) object->SetWorldRotation(Quat::FromEuler({0, *degrees, 0}));
  object->SetActive(true);
}

// One example of what can stand on a place; towers take turns.
std::vector<std::string> ExampleFor(PlaceHolderType place, int number, const std::string& stageTrap) {
  static const char* const Towers[] = {"Bow", "Cannon", "Bolt", "Magic", "Machinegun"};
  const std::string tower = Towers[number % std::size(Towers)];
  switch (place) {
    case PlaceHolderType::BaseCamp:
      return {"BaseCamp_2"};
    case PlaceHolderType::PlayerBornPoint:
      return {"TestPlayer"};
    case PlaceHolderType::MineSite:
      return {"MineSite_1"};
    case PlaceHolderType::Tower:
      return {"Tower_" + tower + "_1", "Weapon_Tower_" + tower};
    case PlaceHolderType::Obstacle:
      return {"Obstacle_Fence"};
    case PlaceHolderType::SlowTrap:
      return {"SlowTrap_Rug"};
    case PlaceHolderType::DamageTrap:
      return {"DamageTrap_Bricks"};
    case PlaceHolderType::StageTrap:
      return {stageTrap, "Weapon_" + stageTrap};
    case PlaceHolderType::BornPoint:
      return {"Enemy_Pillowfoot"};
    default:
      return {};
  }
}

// Degrees from a place towards the nearest spot where enemies land.
float TowardsLanding(Vec3 from) {
  Vec3 way;
  for (const BuildHolder* holder : World::FindAll<BuildHolder>()) {
    const Vec3 there = holder->GetNode().WorldPosition() - from;
    if (holder->placeHolderType == PlaceHolderType::BornPoint && (way == Vec3{} || there.Length() < way.Length()))
      way = there;
  }
  return Quat::LookRotation(way).Euler().y;
}
}  // namespace

// put Tower_Bow_2 on Tower_1 turned 120: an object at the place of a node
SCRIPT_VERB(put, args) {
  std::string name = args.Next();
  if (!args.Skip("on")) FailStep("the node is missing: put OBJECT on NODE");
  const Node& place = NodeAt(args.Next());
  Put(name, place.WorldPosition(), args.Skip("turned") ? std::optional(args.Next<float>()) : std::nullopt);
  co_return;
}

// show TestCube: an entity, which then lives by its own rules
SCRIPT_VERB(show, args) {
  const std::string name = args.Next();
  if (!Content::Find(name)) FailStep("there is no object '{}'", name);
  GameEntities().ShowEntity<EntityLogic>(name, GameConstant::EntityGroup::Default);
  co_return;
}

// arrow Tower_1: a test arrow from that node at the nearest enemy
SCRIPT_VERB(arrow, args) {
  constexpr float Speed = 20, Far = 100;
  const Node& from = NodeAt(args.Next());
  TestArrowValues values{.attackerCampType = CampType::Defender, .firePos = from.WorldPosition() + Vec3{0, 2, 0}};
  const EntityTargetable* enemy =
      BattleControl::Instance ? BattleControl::Instance->GetClosetEnemy(values.firePos, Far) : nullptr;
  if (!enemy) FailStep("there is no enemy");
  const auto way = TestArrow::CalculateLaunchAngle(values.firePos, enemy->TargetPos(), Speed, values.gravity);
  if (!way) FailStep("the nearest enemy is too far away");
  values.launchDir = *way;
  GameEntities().ShowEntity<TestArrow>("TestArrow", GameConstant::EntityGroup::Default, nullptr,
                                       TestArrowData::Create(values));
  co_return;
}

// furnish, furnish StageTrap_Cuckoo: something on every place of the stage, with that trap
SCRIPT_VERB(furnish, args) {
  const std::string stageTrap = args.IsEmpty() ? "StageTrap_Clock" : args.Next();
  int towers = 0;
  for (const BuildHolder* holder : World::FindAll<BuildHolder>()) {
    if (!holder->CanBuild) continue;  // the player cannot build there
    const PlaceHolderType type = holder->placeHolderType;
    const Node& place = holder->GetNode();
    const bool looksThere = type == PlaceHolderType::Tower || type == PlaceHolderType::PlayerBornPoint;
    const float degrees = looksThere ? TowardsLanding(place.WorldPosition()) : place.WorldRotation().Euler().y;
    for (const std::string& name : ExampleFor(type, towers, stageTrap)) Put(name, place.WorldPosition(), degrees);
    towers += type == PlaceHolderType::Tower;
  }
  co_return;
}

// play actor1 Walk: a state of the animator on that node
SCRIPT_VERB(play, args) {
  const std::string path = args.Next(), state = args.Next();
  auto* animator = NodeAt(path).Get<Animator>();
  const auto set = animator ? AnimationSet::Get(animator->clips) : nullptr;
  if (!set) FailStep("there is no animator on '{}'", path);
  std::string names;
  for (const auto& known : set->states) names += " " + known.name;
  if (set->Find(state) < 0) FailStep("there is no state '{}'; {} has{}", state, animator->clips, names);
  animator->Hold(state);
  co_return;
}
