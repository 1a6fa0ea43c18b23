// Steps that show objects of a battle without its rules.
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "framework/Script.h"
#include "game/battle/stage/LevelDesign.h"

namespace {
void Put(const std::string& name, Vec3 place, std::optional<float> degrees) {
  Node* object = Content::Spawn(name);
  if (!object) FailStep("there is no object '{}'", name);
  object->SetActive(false);  // walkers begin where they are when they wake
  object->SetWorldPosition(place);
  if (degrees) object->SetWorldRotation(Quat::FromEuler({0, *degrees, 0}));
  object->SetActive(true);
}

// One example of what can stand on a place; towers take turns.
std::vector<std::string> ExampleFor(PlaceHolderType place, int number) {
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
      return {"StageTrap_Clock"};
    case PlaceHolderType::BornPoint:
      return {"Enemy_Pillowfoot"};
    default:
      return {};
  }
}
}  // namespace

// put Tower_Bow_2 on Tower_1 turned 120: an object at the place of a node
SCRIPT_VERB(put, args) {
  std::string name = args.Next();
  if (!args.Skip("on")) FailStep("on which node?");
  std::string place = args.Next();
  const Node* at = World::Find(place);
  if (!at) FailStep("there is no node '{}'", place);
  Put(name, at->WorldPosition(), args.Skip("turned") ? std::optional(args.Next<float>()) : std::nullopt);
  co_return;
}

// furnish: something on every place of the stage
SCRIPT_VERB(furnish, args) {
  constexpr float TowardsLanding = 110;
  int towers = 0;
  for (const BuildHolder* holder : World::FindAll<BuildHolder>()) {
    if (!holder->CanBuild) continue;  // the helper's
    const PlaceHolderType type = holder->placeHolderType;
    const Node& place = holder->GetNode();
    const bool looksThere = type == PlaceHolderType::Tower || type == PlaceHolderType::PlayerBornPoint;
    const float degrees = looksThere ? TowardsLanding : place.WorldRotation().Euler().y;
    for (const std::string& name : ExampleFor(type, towers)) Put(name, place.WorldPosition(), degrees);
    towers += type == PlaceHolderType::Tower;
  }
  co_return;
}

// play TestPlayer/modelTrans Walk: a state of the animator on that node
SCRIPT_VERB(play, args) {
  std::string path = args.Next();
  Node* node = World::Find(path);
  Animator* animator = node ? node->Get<Animator>() : nullptr;
  if (!animator) FailStep("there is no animator on '{}'", path);
  animator->Play(args.Next());
  co_return;
}
