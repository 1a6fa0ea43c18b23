#pragma once
// Shows and hides entities and keeps hidden ones for reuse. Entities live in named groups, which only say how many
// idle objects are kept, and for how long.
//
//   EntityModule::ShowEntity<TestAttacker>({.id = NextId(), .assetName = "Enemy_Ghost", .owner = this});
//
// ShowEntity returns at once. The entity appears in the next update, in order of request: OnInit (new objects only),
// OnShow, then the event. Hiding is immediate and allowed anywhere, even in the entity's own OnShow; the object is
// reused from the next frame on, so that callers up the stack can still touch it.
#include <string_view>

#include "engine/Node.h"
#include "framework/EntityLogic.h"
#include "framework/Event.h"

extern Event<EntityLogic&> ShowEntitySuccess;  // also when it has hidden itself in OnShow
extern Event<int> ShowEntityFail;              // the serial id of a show that failed

struct EntityGroupSettings {
  float releaseInterval = 60;  // seconds between checks for expired objects
  size_t capacity = 500;       // most idle objects kept; with too few, a busy battle keeps rebuilding them
  float expireTime = 30;       // seconds after which an idle object may be freed
};

struct EntityShow {
  int id = 0;  // the caller's serial id, unique in a run; a show with 0 is dropped
  std::string_view assetName;
  std::string_view groupName = "Default";
  Referable* owner = nullptr;  // if it dies before the entity appears, the show is dropped
  Pooled<Recyclable> userData = nullptr;
};

class EntityModule {
 public:
  static void AddGroup(std::string_view name, EntityGroupSettings settings);  // ignored if it exists

  // Uses the template's own logic component when it is a T or derived from T; else adds a T. Fails while a procedure is
  // being left: nothing would hide the entity.
  template <class T>
  static void ShowEntity(EntityShow show) {
    Request(std::move(show), [](Node& node) -> EntityLogic* { return node.GetOrAdd<T>(); });
  }
  static void CancelShow(int id);  // unless already shown
  // Hides the entities attached to it first. Ignored when it is hidden already.
  static void HideEntity(EntityLogic& entity);
  static void HideAllLoadedEntities();
  static void HideAllLoadingEntities();  // cancels all requested shows; each sends ShowEntityFail

  // Attaches the child to a node of the parent (null: its own) without moving it; the caller sets the local place.
  // Ignored when either is hidden.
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
  struct ShowRequest;
  struct State;
  static State& Now();
  static void Request(EntityShow show, LogicOf logicOf);
  static void Deliver(ShowRequest request);
  static EntityLogic* Take(const ShowRequest& request);
  static EntityLogic* Spawn(const ShowRequest& request);
  static void Begin(EntityLogic& entity, ShowRequest& request);
  static void Keep(EntityLogic& entity);
  static void Forget(EntityLogic& entity);
};
