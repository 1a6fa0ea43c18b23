#include "game/battle/stage/WalkToTap.h"

#include <algorithm>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/Camera.h"
#include "game/common/IMainMapControl.h"
#include "game/common/JoystickControl.h"

REGISTER(Component, WalkToTap);

namespace {
// How far a ray passes beside a place, in metres on the ground; 0 when it meets something so high in its middle.
float DistanceBeside(const Camera::Ray& ray, Vec3 place, float height) {
  const auto at = [&](float y) {
    return (ray.origin + ray.direction * ((place.y + y - ray.origin.y) / ray.direction.y) - place).OnGround();
  };
  const Vec3 foot = at(0), way = at(height) - foot;
  const float share = way == Vec3{} ? 0 : Clamp01(-Dot(foot, way) / way.SquaredLength());
  return (foot + way * share).Length();
}
}  // namespace

void WalkToTap::Begin(Vec2 screen) {
  constexpr float Reach = 1.8f;  // metres from the middle of a place: as far as the sign of a stage
  const Camera* camera = Camera::Main();
  goal = nullptr;
  if (!camera || (IMainMapControl::Instance && IMainMapControl::Instance->IsPlayAni)) return;
  const Camera::Ray ray = camera->FromScreen(screen);
  float nearest = 1e9f;
  for (HeroPlace* place : World::FindAll<HeroPlace>()) {
    const auto* building = place->GetNode().Get<CapsuleCollider>();  // on the island they stand beside the place
    float distance = DistanceBeside(ray, place->GetNode().WorldPosition(), building ? building->height / 2 : 0);
    if (const float height = place->LandmarkHeight(); height > 0)
      distance = std::min(distance, DistanceBeside(ray, place->GetNode().Parent()->WorldPosition(), height));
    const float reach = std::max(Reach, building ? building->radius : 0);
    if (distance >= std::min(nearest, reach) || !place->TakesTaps()) continue;
    nearest = distance;
    goal = place;
  }
  if (!goal) return;
  if (goal->IsReached()) return goal->OnEnter.Call();  // the player may have closed its window
  leastWayLeft = 1e9f;
  route = {};
  nextLook = 0;
  Lead();
}

// The way around obstacles may first lead away from the place.
void WalkToTap::Lead() {
  constexpr double Patience = 8, Look = 0.1;  // seconds: in which the hero came no nearer, between two looks
  const Vec3 here = GetNode().WorldPosition(), there = goal->GetNode().WorldPosition();
  const float left = (there - here).OnGround().Length();
  if (left < leastWayLeft - 0.1f) {
    leastWayLeft = left;
    nearedGoalAt = Time.game;
  }
  if (goal->IsReached() || !goal->TakesTaps() || left < 0.1f || Time.game - nearedGoalAt > Patience) return Stop();
  if (Time.game >= nextLook) {
    way = route.Next(here, there).OnGround();
    nextLook = Time.game + Look;
  }
  joystick->Lead(Vec2{way.x, -way.z} / std::max(way.Length(), 0.01f));
}

void WalkToTap::Stop() {
  if (goal && joystick) joystick->Lead({});
  goal = nullptr;
}

void WalkToTap::Update() {
  if (!joystick) {
    joystick = JoystickControl::Instance();
    if (joystick) taps = joystick->OnTap.Add([this](Vec2 screen) { Begin(screen); });
  }
  if (!goal) return;
  if (joystick && joystick->IsLed())
    Lead();
  else
    goal = nullptr;  // the player steers
}

void WalkToTap::Disabled() {
  Stop();
  taps = {};
  joystick = nullptr;
}
