// Steps that show objects of a battle without its rules.
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "framework/Script.h"

// put Tower_Bow_2 on Tower_1 turned 120: an object at the place of a node
SCRIPT_VERB(put, args) {
  std::string name = args.Next();
  if (!args.Skip("on")) FailStep("on which node?");
  std::string place = args.Next();
  const Node* at = World::Find(place);
  if (!at) FailStep("there is no node '{}'", place);
  Node* object = Content::Spawn(name);
  if (!object) FailStep("there is no object '{}'", name);
  object->SetActive(false);  // walkers begin where they are when they wake
  object->SetWorldPosition(at->WorldPosition());
  if (args.Skip("turned")) object->SetWorldRotation(Quat::FromEuler({0, args.Next<float>(), 0}));
  object->SetActive(true);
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
