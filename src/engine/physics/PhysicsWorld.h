#pragma once
// All colliders of a scene and queries about them. Nothing here moves by itself: the owner of a collider moves it, and
// once a fixed step the world reports which colliders entered, stayed in and left each other.
//
// Answers are in the order of collider ids, or of distance and then id, so that a run repeats to the bit.
#include <functional>
#include <memory>
#include <span>

#include "base/Ref.h"
#include "engine/physics/ColliderGrid.h"
#include "engine/physics/ColliderShape.h"

using ColliderId = int;
constexpr ColliderId NoCollider = -1;

struct ColliderSettings {
  ColliderShape shape;
  Vec3 position;               // of its centre
  int layer = 0;               // 0 to 31; masks are made as 1 << layer
  uint32_t hears = 0;          // layers whose colliders it wants trigger events of; costs a search each step
  bool isTrigger = false;      // a volume that stops nothing. Two colliders that are both solid raise no events
  bool isEnabled = true;       // otherwise no query finds it
  Referable* owner = nullptr;  // for the caller's use; must outlive the collider
};

struct QueryFilter {
  uint32_t layers = ~0u;
  bool withTriggers = true;
};

struct QueryHit {
  ColliderId collider = NoCollider;
  float distance = 0;
  Vec3 point, normal;
  explicit operator bool() const { return collider != NoCollider; }
};

enum class TriggerPhase { Enter, Stay, Exit };
struct TriggerEvent {
  TriggerPhase phase;
  ColliderId listener, other;
};

class PhysicsWorld {
 public:
  ColliderId Add(const ColliderSettings& settings);
  // Colliders that hear it and touch it get their exit events before this returns: by the next step its owner may be
  // gone. It gets none itself.
  void Remove(ColliderId id);
  void Move(ColliderId id, Vec3 position) { Move(id, position, bodies[id].shape); }
  void Move(ColliderId id, Vec3 position, const ColliderShape& shape);
  void SetRole(ColliderId id, int layer, uint32_t hears, bool isTrigger);
  void SetEnabled(ColliderId id, bool enabled);
  const ColliderSettings& operator[](ColliderId id) const { return bodies[id]; }

  // These return how many results they wrote. Results that do not fit are left out, from the end.
  int Overlap(Vec3 center, float radius, QueryFilter filter, std::span<ColliderId> found) const;
  // All colliders that a ball touches on its way. Those that it overlaps at the start come first, with distance 0, the
  // start as their point and a normal against the movement. Directions need not have length one.
  int Sweep(Vec3 start, Vec3 direction, float length, float radius, QueryFilter filter, std::span<QueryHit> hits) const;

  // Rays and lines ignore colliders that they start in, so that an actor's own collider does not stop them.
  QueryHit Raycast(Vec3 start, Vec3 direction, float length, QueryFilter filter) const;
  bool IsLineBlocked(Vec3 from, Vec3 to, QueryFilter filter) const;

  // Handlers may add, remove, move, enable and disable any collider, also the two in question. Exits are sent first, so
  // that an actor that goes from one volume straight into the next has left the first when it enters the second. They
  // are also sent when the other collider was disabled; a listener that was disabled itself gets none.
  std::function<void(const TriggerEvent&)> onTrigger;
  void RaiseTriggers();  // once a fixed step
  void Reset();  // restarts the ids at 0, so that the next game runs like the first; ignored while it has colliders

 private:
  struct Body : ColliderSettings {
    float reach = 0;            // of its shape
    ColliderGrid::Place place;  // none while disabled
  };
  enum class Touch { New, Inside, Leaving, Over };
  struct Contact {
    ColliderId listener, other;
    Touch state = Touch::New;
    std::pair<ColliderId, ColliderId> Key() const { return {listener, other}; }
  };

  // Calls visit(id, body) for what may be near the line from a to b.
  template <class F>
  void ForEachNear(Vec3 a, Vec3 b, float radius, QueryFilter filter, F&& visit) const;
  template <class F>
  void ForEachOnLine(Vec3 start, Vec3 direction, float length, float radius, QueryFilter filter, F&& visit) const;
  void UpdateGrid(ColliderId id);
  void TakeOut(ColliderId id);
  void FindContacts();
  void FindContactsOf(ColliderId listener);
  void MergeContacts();
  void SendExit(size_t contact);
  void SendInside(size_t contact);
  void Send(TriggerPhase phase, const Contact& contact);

  std::vector<Body> bodies;
  std::vector<ColliderId> unused;
  std::unique_ptr<ColliderGrid> grids[32];  // one for each layer in use, so that a search for walls sees no crowds
  std::vector<Contact> contacts, current, merged;  // contacts are those of the last step, by listener and other
  mutable std::vector<ColliderId> foundIds;        // kept to reuse their memory
  mutable std::vector<QueryHit> foundHits;
};
