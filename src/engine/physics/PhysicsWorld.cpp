#include "engine/physics/PhysicsWorld.h"

#include "base/Log.h"

namespace {
template <class T>
int CopyFirst(const std::vector<T>& from, std::span<T> to) {
  size_t count = std::min(from.size(), to.size());
  std::copy_n(from.begin(), count, to.begin());
  return static_cast<int>(count);
}

bool IsNearer(const QueryHit& a, const QueryHit& b) {
  return a.distance != b.distance ? a.distance < b.distance : a.collider < b.collider;
}
}  // namespace

ColliderId PhysicsWorld::Add(const ColliderSettings& settings) {
  ColliderId id = static_cast<ColliderId>(bodies.size());
  if (unused.empty()) {
    bodies.emplace_back();
  } else {
    id = unused.back();
    unused.pop_back();
  }
  bodies[id] = {settings};
  UpdateGrid(id);
  return id;
}

void PhysicsWorld::Remove(ColliderId id) {
  SetEnabled(id, false);
  for (size_t i = 0; i < contacts.size(); i++) {
    if (contacts[i].other == id && contacts[i].state == Touch::Leaving) SendExit(i);
    if (contacts[i].other == id || contacts[i].listener == id) contacts[i].state = Touch::Over;
  }
  unused.push_back(id);
  // Query results are in the order of the ids: the next game of the process must count from 0 as well.
  if (unused.size() == bodies.size()) std::ranges::sort(unused, std::greater());
}

void PhysicsWorld::Reset() {
  if (unused.size() < bodies.size()) return;
  bodies.clear();
  unused.clear();
  contacts.clear();
}

void PhysicsWorld::Move(ColliderId id, Vec3 position, const ColliderShape& shape) {
  bodies[id].position = position;
  bodies[id].shape = shape;
  UpdateGrid(id);
}

void PhysicsWorld::SetRole(ColliderId id, int layer, uint32_t hears, bool isTrigger) {
  TakeOut(id);
  bodies[id].layer = layer;
  bodies[id].hears = hears;
  bodies[id].isTrigger = isTrigger;
  UpdateGrid(id);
}

// Disabling and enabling between two steps counts as an exit and an enter: a pooled object may have been reused by
// then. A listener that is itself disabled gets no exits: it may be reused before the next step.
void PhysicsWorld::SetEnabled(ColliderId id, bool enabled) {
  if (bodies[id].isEnabled == enabled) return;
  bodies[id].isEnabled = enabled;
  UpdateGrid(id);
  if (enabled) return;
  for (Contact& c : contacts) {
    if (c.listener == id) c.state = Touch::Over;
    if (c.other == id && c.state == Touch::Inside) c.state = Touch::Leaving;
  }
}

void PhysicsWorld::UpdateGrid(ColliderId id) {
  Body& body = bodies[id];
  auto& grid = grids[body.layer];
  if (!grid) grid = std::make_unique<ColliderGrid>();
  ColliderGrid::Place place;
  body.reach = body.shape.Reach();
  if (body.isEnabled) place = grid->PlaceOf(body.position, body.reach);
  if (place == body.place) return;
  TakeOut(id);
  if (body.isEnabled) grid->Add(id, place);
  body.place = place;
}

void PhysicsWorld::TakeOut(ColliderId id) {
  Body& body = bodies[id];
  if (body.place.level >= 0) grids[body.layer]->Remove(id, body.place);
  body.place = {};
}

template <class F>
void PhysicsWorld::ForEachNear(Vec3 a, Vec3 b, float radius, QueryFilter filter, F&& visit) const {
  for (int layer = 0; layer < 32; layer++) {
    if (!grids[layer] || !(filter.layers >> layer & 1)) continue;
    grids[layer]->ForEachNear(a, b, radius, [&](ColliderId id) {
      const Body& body = bodies[id];
      if (filter.withTriggers || !body.isTrigger) visit(id, body);
    });
  }
}

int PhysicsWorld::Overlap(Vec3 center, float radius, QueryFilter filter, std::span<ColliderId> found) const {
  foundIds.clear();
  ColliderShape ball = ColliderShape::Sphere(radius);
  ForEachNear(center, center, radius, filter, [&](ColliderId id, const Body& body) {
    if (Overlaps(body.shape, ball, center - body.position)) foundIds.push_back(id);
  });
  std::sort(foundIds.begin(), foundIds.end());
  return CopyFirst(foundIds, found);
}

template <class F>
void PhysicsWorld::ForEachOnLine(Vec3 start, Vec3 direction, float length, float radius, QueryFilter filter,
                                 F&& visit) const {
  ForEachNear(start, start + direction * length, radius, filter, [&](ColliderId id, const Body& body) {
    Vec3 offset = start - body.position;
    float aside = offset.x * direction.z - offset.z * direction.x, reach = body.reach + radius;
    if (aside * aside > reach * reach) return;  // the line misses it, seen from above
    if (offset.OnGround().SquaredLength() > (length + reach) * (length + reach)) return;  // out of reach
    ShapeHit hit = ::Sweep(body.shape, offset, direction, length, radius);
    if (hit.found) visit(id, hit);
  });
}

int PhysicsWorld::Sweep(Vec3 start, Vec3 direction, float length, float radius, QueryFilter filter,
                        std::span<QueryHit> hits) const {
  foundHits.clear();
  direction = direction.Normalized();
  ForEachOnLine(start, direction, length, radius, filter, [&](ColliderId id, const ShapeHit& hit) {
    Vec3 center = start + direction * hit.distance;
    foundHits.push_back({id, hit.distance, hit.fromStart ? center : center - hit.normal * radius, hit.normal});
  });
  std::sort(foundHits.begin(), foundHits.end(), IsNearer);
  return CopyFirst(foundHits, hits);
}

QueryHit PhysicsWorld::Raycast(Vec3 start, Vec3 direction, float length, QueryFilter filter) const {
  QueryHit nearest;
  direction = direction.Normalized();
  ForEachOnLine(start, direction, length, 0, filter, [&](ColliderId id, const ShapeHit& hit) {
    QueryHit candidate{id, hit.distance, start + direction * hit.distance, hit.normal};
    if (!hit.fromStart && (!nearest || IsNearer(candidate, nearest))) nearest = candidate;
  });
  return nearest;
}

bool PhysicsWorld::IsLineBlocked(Vec3 from, Vec3 to, QueryFilter filter) const {
  bool blocked = false;
  ForEachOnLine(from, (to - from).Normalized(), Distance(from, to), 0, filter,
                [&](ColliderId, const ShapeHit& hit) { blocked |= !hit.fromStart; });
  return blocked;
}

void PhysicsWorld::RaiseTriggers() {
  FindContacts();
  MergeContacts();
  for (size_t i = 0; i < contacts.size(); i++)
    if (contacts[i].state == Touch::Leaving) SendExit(i);
  for (size_t i = 0; i < contacts.size(); i++) SendInside(i);
}

void PhysicsWorld::FindContacts() {
  current.clear();
  for (ColliderId id = 0; id < static_cast<ColliderId>(bodies.size()); id++)
    if (bodies[id].isEnabled && bodies[id].hears) FindContactsOf(id);
}

void PhysicsWorld::FindContactsOf(ColliderId listener) {
  const Body& self = bodies[listener];
  size_t first = current.size();
  ForEachNear(self.position, self.position, self.reach, {self.hears}, [&](ColliderId id, const Body& other) {
    if (id != listener && (self.isTrigger || other.isTrigger) &&
        Overlaps(self.shape, other.shape, other.position - self.position))
      current.push_back({listener, id});
  });
  std::sort(current.begin() + first, current.end(), [](auto& a, auto& b) { return a.other < b.other; });
}

// Contacts of the last step that no longer touch are leaving; a collider that was disabled meanwhile leaves and, when
// it is enabled again, enters anew.
void PhysicsWorld::MergeContacts() {
  merged.clear();
  auto now = current.begin();
  for (const Contact& old : contacts) {
    if (old.state == Touch::Over) continue;
    while (now != current.end() && now->Key() < old.Key()) merged.push_back(*now++);
    bool stays = old.state == Touch::Inside && now != current.end() && now->Key() == old.Key();
    merged.push_back({old.listener, old.other, stays ? Touch::Inside : Touch::Leaving});
    if (stays) now++;
  }
  merged.insert(merged.end(), now, current.end());
  contacts.swap(merged);
}

void PhysicsWorld::SendExit(size_t contact) {
  contacts[contact].state = Touch::Over;
  Send(TriggerPhase::Exit, contacts[contact]);
}

void PhysicsWorld::SendInside(size_t contact) {
  Contact& c = contacts[contact];
  if (c.state != Touch::New && c.state != Touch::Inside) return;
  if (!bodies[c.listener].isEnabled || !bodies[c.other].isEnabled) {
    if (c.state == Touch::New) c.state = Touch::Over;
    return;
  }
  TriggerPhase phase = c.state == Touch::New ? TriggerPhase::Enter : TriggerPhase::Stay;
  c.state = Touch::Inside;
  Send(phase, c);
}

void PhysicsWorld::Send(TriggerPhase phase, const Contact& contact) {
  TriggerEvent event{phase, contact.listener, contact.other};
  if (onTrigger) Guarded("Trigger", [&] { onTrigger(event); });
}
