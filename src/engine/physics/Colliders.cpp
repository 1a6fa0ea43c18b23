#include "engine/physics/Colliders.h"

#include "base/Log.h"
#include "engine/Node.h"
#include "engine/World.h"

REGISTER(Component, SphereCollider);
REGISTER(Component, CapsuleCollider);
REGISTER(Component, BoxCollider);

namespace {
float Width(const Node& node) {
  Vec3 scale = node.WorldScale();
  return std::max(std::fabs(scale.x), std::fabs(scale.z));
}

void Notify(const TriggerEvent& event) {
  Collider* listener = Collider::Of(event.listener);
  Ref<Collider> other = Collider::Of(event.other);
  if (!listener || !other) return;
  Ref<Node> node = &listener->GetNode();
  for (size_t i = 0; node && other && i < node->Components().size(); i++) {
    Component& c = *node->Components()[i];
    if (!c.Class().traits.triggers || !c.IsRunning()) continue;
    Guarded(node->name, [&] {
      if (event.phase == TriggerPhase::Enter)
        c.TriggerEntered(*other);
      else if (event.phase == TriggerPhase::Stay)
        c.TriggerStayed(*other);
      else
        c.TriggerExited(*other);
    });
  }
}
}  // namespace

PhysicsWorld& Physics::World() {
  static PhysicsWorld* world = [] {
    auto* made = new PhysicsWorld;  // never freed: colliders in static objects may leave it at exit
    made->onTrigger = Notify;
    return made;
  }();
  return *world;
}

void Physics::Step() {
  for (auto* colliders :
       {&::World::Running<SphereCollider>(), &::World::Running<CapsuleCollider>(), &::World::Running<BoxCollider>()})
    for (Component* c : *colliders) static_cast<Collider*>(c)->Follow();
  World().RaiseTriggers();
}

Collider* Collider::Of(ColliderId id) {
  return id == NoCollider ? nullptr : static_cast<Collider*>(Physics::World()[id].owner);
}

ColliderSettings Collider::Settings() const {
  uint32_t heard = 0;
  for (Layer layer : hears) heard |= MaskOf(static_cast<int>(layer));
  const Node& node = GetNode();
  return {.shape = Shape(),
          .position = node.ToWorld(center),
          .layer = node.layer,
          .hears = heard,
          .isTrigger = isTrigger,
          .owner = const_cast<Collider*>(this)};
}

void Collider::Enabled() {
  seenMove = GetNode().MoveCount();
  id = Physics::World().Add(Settings());
}

void Collider::Disabled() {
  Physics::World().Remove(id);
  id = NoCollider;
}

void Collider::Changed() {
  if (id == NoCollider) return;
  ColliderSettings now = Settings();
  Physics::World().Move(id, now.position, now.shape);
  Physics::World().SetRole(id, now.layer, now.hears, now.isTrigger);
}

void Collider::Follow() {
  uint32_t moved = GetNode().MoveCount();
  if (moved == seenMove) return;
  seenMove = moved;
  Physics::World().Move(id, GetNode().ToWorld(center), Shape());
}

ColliderShape SphereCollider::Shape() const { return ColliderShape::Sphere(radius * Width(GetNode())); }
ColliderShape CapsuleCollider::Shape() const {
  return ColliderShape::Capsule(radius * Width(GetNode()), height * GetNode().WorldScale().y);
}
ColliderShape BoxCollider::Shape() const {
  return ColliderShape::Box(size * GetNode().WorldScale(), GetNode().WorldRotation().Euler().y);
}
