#pragma once
// Shows and hides entities and keeps hidden ones for reuse. Entities live in named groups, which only say how long idle
// objects are kept.
//
//   EntityModule::ShowEntity<TestAttacker>({.id = NextId(), .assetName = "Enemy_Ghost", .owner = this});
//
// A show returns at once and arrives in the next update, in order of request, never inside the call: init (new objects
// only), show, then the event. Hiding is immediate and may happen anywhere, inside the entity's own show too; the
// object is used again from the next frame on, so that callers up the stack can still touch it.
#include <string_view>

#include "engine/Node.h"
#include "framework/EntityLogic.h"
#include "framework/Event.h"

extern Event<EntityLogic&> ShowEntitySuccess;  // also when it has hidden itself in its own show
extern Event<int> ShowEntityFail;              // the serial id of a show that brings no entity

struct EntityGroupSettings {
  float releaseInterval = 60;  // seconds between two looks for objects to free
  size_t capacity = 500;       // idle objects kept at most; with too few, a busy battle builds them again and again
  float expireTime = 30;       // seconds after which an idle object may be freed
};

struct EntityShow {
  int id = 0;  // the caller's serial id, unique in a run
  std::string_view assetName;
  std::string_view groupName = "Default";
  Referable* owner = nullptr;  // when this is gone before the entity arrives, it does not arrive
  Pooled<Recyclable> userData = nullptr;
};

class EntityModule {
 public:
  static bool HasGroup(std::string_view name);
  static void AddGroup(std::string_view name, EntityGroupSettings settings);  // one that exists stays as it is

  // The template's own logic component serves when it is a T or derived from T; else it gets a new T. Refused while a
  // procedure is being left: nobody would hide the entity.
  template <class T>
  static void ShowEntity(EntityShow show) {
    Request(std::move(show), [](Node& node) -> EntityLogic* { return node.GetOrAdd<T>(); });
  }
  static void CancelShow(int id);  // when it has not arrived yet
  // With all entities attached to it, those first. Does nothing for a hidden one.
  static void HideEntity(EntityLogic& entity);
  static void HideAllLoadedEntities();
  static void HideAllLoadingEntities();

  // Hangs the child on a node of the parent (null: its own), where it stands; the caller sets the local place. Nothing
  // happens when either is hidden.
  static void AttachEntity(EntityLogic& child, EntityLogic& parent, Node* at = nullptr, Referable* userData = nullptr);
  static void DetachEntity(EntityLogic& child);

  static bool IsShuttingDown();
  static void ReleaseIdle();  // frees all objects that wait for reuse

  // For the frame loop.
  static void Update();
  static void Recycle();
  static void Reset();

 private:
  friend class EntityLogic;
  using LogicOf = EntityLogic* (*)(Node&);
  struct Arrival;
  struct State;
  static State& Now();
  static void Request(EntityShow show, LogicOf logicOf);
  static void Deliver(Arrival arrival);
  static EntityLogic* Take(const Arrival& arrival);
  static EntityLogic* Spawn(const Arrival& arrival);
  static void Begin(EntityLogic& entity, Arrival& arrival);
  static void Keep(EntityLogic& entity);
  static void Forget(EntityLogic& entity);
};
