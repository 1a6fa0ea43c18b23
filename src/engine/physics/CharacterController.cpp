#include "engine/physics/CharacterController.h"

namespace {
constexpr float Gravity = 9.81f;
constexpr float Skin = 0.02f;         // metres above the ground that count as on it
constexpr float GroundNormal = 0.7f;  // the least normal.y of ground to stand on; steeper surfaces are walls
constexpr int MostNeighbours = 32;
}  // namespace

CharacterController::CharacterController(PhysicsWorld& world, const Settings& settings, Vec3 position)
    : world(world), settings(settings) {
  ColliderShape shape = ColliderShape::Capsule(settings.radius, settings.height);
  collider = world.Add({.shape = shape, .position = position, .layer = settings.layer, .owner = settings.owner});
}

void CharacterController::Move(Vec3 displacement, float seconds) {
  Vec3 from = Position(), to = from;
  Step(to, displacement);
  Finish(from, to, seconds);
}

void CharacterController::SimpleMove(Vec3 wanted, float seconds) {
  Vec3 from = Position(), to = from;
  Step(to, wanted.OnGround() * seconds);
  float room = isOnGround ? RoomBelow(to, StepHeight) : StepHeight;
  if (room < StepHeight) {
    to.y -= room;
  } else {
    fallSpeed += Gravity * seconds;
    Step(to, {0, -fallSpeed * seconds, 0});
  }
  Finish(from, to, seconds);
}

void CharacterController::Place(Vec3 position) {
  world.Move(collider, position);
  velocity = {};
  fallSpeed = 0;
  isOnGround = RoomBelow(position, Skin) < Skin;
}

void CharacterController::Finish(Vec3 from, Vec3 to, float seconds) {
  world.Move(collider, to);
  velocity = seconds > 0 ? (to - from) / seconds : Vec3{};
  isOnGround = RoomBelow(to, Skin) < Skin;
  if (isOnGround) fallSpeed = 0;
}

// In pieces too short to jump through a wall.
void CharacterController::Step(Vec3& position, Vec3 by) {
  int pieces = 1 + ToInt(by.Length() / (settings.radius * 0.5f));
  for (int i = 0; i < pieces; i++) {
    position += by / static_cast<float>(pieces);
    for (int k = 0; k < 4 && PushOut(position); k++) {
    }
  }
}

// Out of everything that it overlaps, one after the other; true when there was anything.
bool CharacterController::PushOut(Vec3& position) {
  float core = world[collider].shape.half.y;
  ColliderId near[MostNeighbours];
  int count = world.Overlap(position, settings.radius + core, {settings.solidLayers, false}, near);
  bool pushed = false;
  for (ColliderId id : std::span(near, count)) {
    if (!IsObstacle(id)) continue;
    // A capsule near a shape is a ball near the same shape made higher.
    SurfacePoint surface = NearestSurface(world[id].shape.Heightened(core), position - world[id].position);
    float depth = settings.radius - surface.distance;
    if (depth <= 1e-4f) continue;
    Vec3 out = surface.normal;
    if (out.y > 0 && out.y < GroundNormal) {  // a wall must not lift a walker at its upper edge
      depth /= out.OnGround().Length();
      out = out.OnGround().Normalized();
    }
    position += out * depth;
    pushed = true;
  }
  return pushed;
}

// How far it could sink before it stands on something; depth when there is nothing to stand on.
float CharacterController::RoomBelow(Vec3 position, float depth) const {
  constexpr float Slimmer = 0.9f;  // so that walls beside it are not taken for ground
  float radius = settings.radius * Slimmer, core = world[collider].shape.half.y;
  Vec3 foot = position - Vec3{0, core, 0};
  float start = settings.radius - radius + Skin;  // begins higher, since the foot may touch the ground already
  QueryHit hits[MostNeighbours];
  int count =
      world.Sweep(foot + Vec3{0, Skin, 0}, {0, -1, 0}, depth + start, radius, {settings.solidLayers, false}, hits);
  for (const QueryHit& hit : std::span(hits, count))
    if (IsObstacle(hit.collider) && hit.normal.y > GroundNormal) return std::clamp(hit.distance - start, 0.f, depth);
  return depth;
}
