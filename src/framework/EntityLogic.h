#pragma once
// Base class of all objects with behaviour in a battle or on the hub island: actors, bullets, buffs, loot, effects. It
// is a component of an object template; EntityModule shows and hides it and pools hidden ones for reuse.
//
// Each show is a new life: references to the entity, its tasks and its listeners expire when it is hidden, though the
// object is kept and reused. So the other components of a template refer to the node, not to the entity.
#include "engine/Component.h"
#include "framework/RecyclePool.h"

class EntityLogic : public Component {
 public:
  int Id() const { return id; }  // the serial id of this show, never used again
  const std::string& AssetName() const { return *assetName; }
  bool Available() const { return isAvailable; }             // shown
  bool Visible() const { return isAvailable && isVisible; }  // shown and switched on
  void SetVisible(bool visible);                             // (de)activates the node; ignored while hidden

  EntityLogic* ParentEntity() const { return parentEntity; }
  const std::vector<EntityLogic*>& ChildEntities() const { return childEntities; }  // in order of attachment

  // Once for each object, before its first show, with the data of that show.
  virtual void OnInit([[maybe_unused]] Recyclable* userData) {}
  // At the end of the frame in which it was hidden.
  virtual void OnRecycle() {}
  // `userData` returns to its pool after OnRecycle: the entity may use it until then, and must not release it.
  virtual void OnShow([[maybe_unused]] Recyclable* userData) {}
  // Inside the call that hides it; references still work. `isShutdown` when the whole game ends.
  virtual void OnHide([[maybe_unused]] bool isShutdown) {}
  // Called on the parent, then on the child. `at` is the child's new parent node; its place in the world is kept.
  virtual void OnAttached(EntityLogic& /*child*/, Node& /*at*/, Referable* /*userData*/) {}
  virtual void OnDetached(EntityLogic& /*child*/) {}
  virtual void OnAttachTo(EntityLogic& /*parent*/, Node& /*at*/, Referable* /*userData*/) {}
  virtual void OnDetachFrom(EntityLogic& /*parent*/) {}
  // Every frame while shown, visible or not; also while the game is paused, with `elapsed` 0.
  virtual void OnUpdate([[maybe_unused]] float elapsed, [[maybe_unused]] float realElapsed) {}
  virtual void InternalSetVisible(bool visible);

  void Destroyed() final;

 private:
  friend class EntityModule;
  int id = 0;
  const std::string* assetName = nullptr;
  struct EntityGroup* group = nullptr;
  EntityLogic* (*logicOf)(Node&) = nullptr;  // identifies the requested class
  EntityLogic* parentEntity = nullptr;
  std::vector<EntityLogic*> childEntities;
  Pooled<Recyclable> userData;
  bool isInitialised = false, isAvailable = false, isVisible = false;
};
