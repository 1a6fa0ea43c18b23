#include "game/console/Route.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/World.h"
#include "engine/navigation/FlowField.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/Colliders.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/DeadZoneTrigger.h"

namespace {
// Whether a ball that rolls that way touches a collider for which `isMeant` is true.
template <class Condition>
bool Touches(Vec3 from, Vec3 way, float radius, Condition isMeant) {
  constexpr float Knee = 0.3f;  // metres
  constexpr QueryFilter Obstacles{MaskOf(static_cast<int>(Layer::Default)) | MaskOf(static_cast<int>(Layer::wall))};
  std::array<QueryHit, 32> hits;
  const int count = Physics::World().Sweep(from + Vec3{0, Knee, 0}, way, way.Length(), radius, Obstacles, hits);
  return std::ranges::any_of(std::span(hits).first(static_cast<size_t>(count)), [&](const QueryHit& hit) {
    const Collider* collider = Collider::Of(hit.collider);
    return collider && isMeant(*collider);
  });
}

// Water and holes, which throw the hero back.
bool IsDeadZone(const Collider& collider) { return collider.isTrigger && collider.GetNode().Get<DeadZoneTrigger>(); }

// Whether something on the straight way stops the hero or throws it back.
bool IsBarred(Vec3 from, Vec3 to) {
  constexpr float Radius = 0.35f;  // metres; a little slimmer than the hero, or what it touches would count
  return Touches(from, to - from, Radius, [](const Collider& one) { return !one.isTrigger || IsDeadZone(one); });
}

// Turns the way aside where the next step would end in water. Corners of the enemies' ways are too narrow for the hero.
Vec3 KeepDry(Vec3 from, Vec3 way) {
  constexpr float Step = 0.6f, Radius = 0.5f;  // metres
  for (const float angle : {0, 30, -30, 60, -60, 90, -90, 135, -135}) {
    const Vec3 aside = Quat::AngleAxis(angle, {0, 1, 0}) * way;
    if (!Touches(from, aside.Normalized() * Step, Radius, IsDeadZone)) return aside;
  }
  return way;
}

// The first stretch of the way that enemies would walk, for a hero who stands beside its beginning.
std::optional<Vec3> Along(const NavigationGround& ground, Vec3 hero, Vec3 start, Vec3 end) {
  FlowField ways;
  ways.Begin(ground, ground.CellOf(end));
  int cell = ground.CellOf(start), work = ground.CellCount();
  if (!ways.Reach(cell, work)) return {};
  constexpr float Reached = 0.4f;  // metres from a corner, where the next one counts
  while (Distance(ground.Center(cell).OnGround(), hero.OnGround()) < Reached && cell != ground.CellOf(end))
    cell = ways.NextCorner(cell);
  return (ground.Center(cell) - hero).OnGround();
}

std::optional<Vec3> NearestFence(Vec3 place) {
  std::optional<Vec3> nearest;
  for (const auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
    const Vec3 fence = slot->GetNode().WorldPosition();
    if (slot->placeHolderType == PlaceHolderType::Obstacle && slot->buildingBase &&
        (!nearest || Distance(fence, place) < Distance(*nearest, place)))
      nearest = fence;
  }
  return nearest;
}

// The next stretch of the way to a place: straight on, or else around the obstacles as the enemies walk. Where fences
// shut them out, the hero walks to the nearest fence and ducks under it.
Vec3 WayTo(Vec3 from, Vec3 to) {
  constexpr float Beside = 2.5f;  // metres from the ground that enemies walk on
  const Vec3 straight = to - from;
  if (!IsBarred(from, to)) return straight;
  const NavigationGround& ground = SceneNavigation::Ground();
  const auto here = ground.Nearest(from, Beside), there = ground.Nearest(to, Beside);
  if (!here || !there) return straight;
  if (const auto start = ground.Nearest(from, Beside, ground.RegionOf(*there)))
    return Along(ground, from, *start, *there).value_or(straight);
  const auto fence = NearestFence(to);
  const auto beforeFence = fence ? ground.Nearest(*fence, Beside, ground.RegionOf(*here)) : std::nullopt;
  return beforeFence ? Along(ground, from, *here, *beforeFence).value_or(straight) : straight;
}
}  // namespace

// A hero who is stuck walks a little to one side, then farther to the other, and out of a corner in any direction.
// Without it the hero pushes against a tower for minutes while an enemy behind it destroys the camp.
Vec3 Route::Around(Vec3 place, Vec3 way) {
  constexpr double Look = 0.25, Longest = 4;  // seconds
  constexpr float Stuck = 0.3f;               // metres between two looks
  if (Time.game >= nextLook) {
    const bool isStuck = Time.game < nextLook + Look && (place - before).OnGround().Length() < Stuck;
    before = place;
    nextLook = Time.game + Look;
    if (isStuck && Time.game < asideUntil) {
      angle = Util::EngineRandom.Range(0.f, 360.f);
      asideUntil = Time.game + Shortest;
    } else if (isStuck) {
      angle = -std::copysign(Aside, angle);
      asideUntil = Time.game + patience;
      patience = std::min(2 * patience, Longest);
    } else if (Time.game > asideUntil + 1) {
      patience = Shortest;
    }
  }
  return Time.game < asideUntil ? Quat::AngleAxis(angle, {0, 1, 0}) * way : way;
}

Vec3 Route::Next(Vec3 from, Vec3 to) { return KeepDry(from, Around(from, WayTo(from, to))); }
