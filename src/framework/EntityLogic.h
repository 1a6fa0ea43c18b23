#pragma once
// What every object with behaviour in a battle or on the hub island derives from: actors, bullets, buffs, loot,
// effects. It is a component of an object template; EntityModule shows it, hides it and keeps the hidden ones for the
// next show.
//
// A show is one life: references to the entity, its tasks and its listeners end when it is hidden, though the object
// stays in memory and serves again. So a template links its other components to the node, not to the entity.
#include "engine/Component.h"
#include "framework/RecyclePool.h"

class EntityLogic : public Component {
 public:
  int Id() const { return id; }  // the serial id of this show, never used again
  const std::string& AssetName() const { return *assetName; }
  bool Available() const { return isAvailable; }             // shown
  bool Visible() const { return isAvailable && isVisible; }  // shown and switched on
  void SetVisible(bool visible);                             // switches the node; a hidden entity ignores it

  EntityLogic* ParentEntity() const { return parentEntity; }
  const std::vector<EntityLogic*>& ChildEntities() const { return childEntities; }  // in order of attachment

  // Once for each object, before its first show, with the data of that show.
  virtual void OnInit([[maybe_unused]] Recyclable* userData) {}
  // At the end of the frame in which it was hidden.
  virtual void OnRecycle() {}
  // The record belongs to the show and goes back to its pool after OnRecycle: it can be kept, and must not be released.
  virtual void OnShow([[maybe_unused]] Recyclable* userData) {}
  // Inside the call that hides it; references still work. `isShutdown` when the whole game ends.
  virtual void OnHide([[maybe_unused]] bool isShutdown) {}
  // On the parent, then on the child. `at` is the node that the child now hangs on, with its place in the world kept.
  virtual void OnAttached(EntityLogic& /*child*/, Node& /*at*/, Referable* /*userData*/) {}
  virtual void OnDetached(EntityLogic& /*child*/) {}
  virtual void OnAttachTo(EntityLogic& /*parent*/, Node& /*at*/, Referable* /*userData*/) {}
  virtual void OnDetachFrom(EntityLogic& /*parent*/) {}
  // Every frame while shown, visible or not. While the game is paused too, with 0 seconds of game time.
  virtual void OnUpdate([[maybe_unused]] float elapsed, [[maybe_unused]] float realElapsed) {}
  virtual void InternalSetVisible(bool visible);

  void Destroyed() final;

 private:
  friend class EntityModule;
  int id = 0;
  const std::string* assetName = nullptr;
  struct EntityGroup* group = nullptr;
  EntityLogic* (*logicOf)(Node&) = nullptr;  // tells the class it was asked for
  EntityLogic* parentEntity = nullptr;
  std::vector<EntityLogic*> childEntities;
  Pooled<Recyclable> userData;
  bool isInitialised = false, isAvailable = false, isVisible = false;
};
