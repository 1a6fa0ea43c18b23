#pragma once
// What stands, walks and listens in the world: colliders as components. They follow their nodes, and components on the
// same node hear who comes and goes (Component::TriggerEntered and its sisters) when the collider `hears` somebody.
#include <vector>

#include "engine/Component.h"
#include "engine/Layer.h"
#include "engine/physics/PhysicsWorld.h"

class Collider : public Component {
 public:
  Vec3 center;               // from the node, in its own directions
  bool isTrigger = false;    // a volume that stops nobody
  std::vector<Layer> hears;  // whose coming and going its node wants to know; costs a search each step

  // After a field was changed while it runs.
  void Changed();
  ColliderId Id() const { return id; }  // for queries; NoCollider while it does not run

  void Enabled() override;
  void Disabled() override;
  void FieldChanged() override { Changed(); }

  static Collider* Of(ColliderId id);  // who answered a query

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
  static void Step();  // colliders follow their nodes, then everybody hears who came and went
};
