// Finds the actors near a point. The bodies of a camp are in one array, renewed once a frame: for the few hundred of a
// battle a linear search is several times faster than a query of colliders.
#include <algorithm>

#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/entity/EntityTargetable.h"

namespace {
struct Body {
  Vec3 foot;
  float radius, height;
  EntityTargetable* actor;
};
std::vector<EntityTargetable*> actors;  // in the order of their shows
std::vector<Body> bodies[4];            // by camp
int64_t bodiesFrame = -1;

const std::vector<Body>& Bodies(CampType camp) {
  if (bodiesFrame != Time.frame) {
    bodiesFrame = Time.frame;
    for (auto& ofCamp : bodies) ofCamp.clear();
    for (EntityTargetable* a : actors)
      if (a->targetableTrigger)
        for (CampType in : {a->campType, CampType::All})
          bodies[static_cast<size_t>(in)].push_back({a->FootPos(), a->ActorRadius, a->ModelHeight, a});
  }
  return bodies[static_cast<size_t>(camp)];
}

bool Touches(const Body& body, Vec3 center, float radius) {
  const float lowest = body.foot.y + body.radius, highest = std::max(lowest, body.foot.y + body.height - body.radius);
  const Vec3 nearest{body.foot.x, std::clamp(center.y, lowest, highest), body.foot.z};
  const float reach = radius + body.radius;
  return (nearest - center).SquaredLength() <= reach * reach;
}
}  // namespace

void EntityTargetable::EnterBodies() {
  actors.push_back(this);
  bodiesFrame = -1;
}

void EntityTargetable::LeaveBodies() {
  std::erase(actors, this);
  bodiesFrame = -1;
}

int EntityTargetable::Near(Vec3 center, float radius, std::span<EntityTargetable*> found, ::CampType camp) {
  size_t count = 0;
  for (const Body& body : Bodies(camp)) {
    if (count == found.size()) break;
    if (Touches(body, center, radius) && body.actor->Visible()) found[count++] = body.actor;
  }
  return static_cast<int>(count);
}

EntityTargetable* EntityTargetable::Of(ColliderId id) {
  struct Owner {
    int collider = 0;  // instance id: collider ids are reused
    EntityTargetable* actor = nullptr;
  };
  static std::vector<Owner> owners;
  const Collider* collider = Collider::Of(id);
  if (!collider) return nullptr;
  const auto place = static_cast<size_t>(id);
  if (place >= owners.size()) owners.resize(place + 1);
  Owner& owner = owners[place];
  if (owner.collider != collider->InstanceId())
    owner = {collider->InstanceId(), collider->GetNode().GetInParents<EntityTargetable>()};
  return owner.actor && owner.actor->Available() ? owner.actor : nullptr;
}
