#pragma once
// Colliders as components. They follow their nodes, and components on the same node get trigger callbacks
// (Component::TriggerEntered and its siblings) for colliders on the layers that the collider `hears`.
#include <vector>

#include "engine/Component.h"
#include "engine/Layer.h"
#include "engine/physics/PhysicsWorld.h"

class Collider : public Component {
 public:
  Vec3 center;               // in the node's space
  bool isTrigger = false;    // a volume that stops nothing; two solid colliders cause no callbacks
  std::vector<Layer> hears;  // layers that its node gets trigger callbacks for; costs a search each step

  // Call after changing a field while it runs.
  void Changed();
  ColliderId Id() const { return id; }  // for queries; NoCollider while it does not run

  void Enabled() override;
  void Disabled() override;
  void FieldChanged() override { Changed(); }

  static Collider* Of(ColliderId id);  // for the ids that queries return; null for a CharacterController

 protected:
  virtual ColliderShape Shape() const = 0;

 private:
  friend struct Physics;
  void Follow();
  ColliderSettings Settings() const;
  ColliderId id = NoCollider;
  uint32_t seenMove = 0;
};

class SphereCollider : public Collider {
 public:
  float radius = 0.5f;
  RECORD(SphereCollider, center, isTrigger, hears, radius)

 protected:
  ColliderShape Shape() const override;
};

class CapsuleCollider : public Collider {
 public:
  float radius = 0.5f, height = 2;  // from end to end
  RECORD(CapsuleCollider, center, isTrigger, hears, radius, height)

 protected:
  ColliderShape Shape() const override;
};

class BoxCollider : public Collider {
 public:
  Vec3 size{1, 1, 1};
  RECORD(BoxCollider, center, isTrigger, hears, size)

 protected:
  ColliderShape Shape() const override;
};

// The one physics world, and its part of a fixed step.
struct Physics {
  static PhysicsWorld& World();
  static void Reset() { World().Reset(); }
  static void Step();  // colliders follow their nodes, then the trigger callbacks are sent
};
