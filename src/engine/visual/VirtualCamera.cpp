#include "engine/visual/VirtualCamera.h"

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"

REGISTER(Component, VirtualCamera);
REGISTER(Component, CameraDirector);

// How far before the point that is looked at lies the ground that is seen at the top of the picture's lowest third.
float VirtualCamera::LowestThird() const {
  constexpr float Share = 0.4f;  // of the way from the middle of the picture to its lower edge
  const float down = tilt * DegreesToRadians;
  const float further = std::atan(Share * std::tan(fieldOfView * DegreesToRadians / 2));
  return distance * (std::cos(down) - std::sin(down) / std::tan(down + further));
}

Shot VirtualCamera::Follow(float seconds) {
  Vec3 target = (follow ? follow->WorldPosition() : GetNode().WorldPosition()) + offset;
  target.z = std::max(target.z, std::min(target.z, front) + LowestThird());
  if (!isSettled || damping <= 0) {
    lookedAt = target;
    velocity = {};
  } else if (seconds > 0)
    lookedAt = SmoothDamp(lookedAt, target, velocity, damping, 1e6f, seconds);
  isSettled = true;
  Quat rotation = Quat::FromEuler({tilt, turn, 0});
  return {lookedAt - rotation.Forward() * distance, rotation, fieldOfView};
}

// With equal priorities the older one wins, so that the view does not flicker.
VirtualCamera* CameraDirector::Choose() const {
  VirtualCamera* best = nullptr;
  for (Component* c : World::Running<VirtualCamera>()) {
    auto* v = static_cast<VirtualCamera*>(c);
    bool isBetter = !best || v->priority > best->priority;
    if (isBetter || (v->priority == best->priority && v->InstanceId() < best->InstanceId())) best = v;
  }
  return best;
}

void CameraDirector::Shake(float strength) {
  for (Component* c : World::Running<CameraDirector>()) {
    auto* director = static_cast<CameraDirector*>(c);
    director->trembling = std::min(1.f, std::max(director->trembling, strength * director->shake));
  }
}

// Two waves of different frequency look random and are the same in every run. Real time: it goes on while paused.
Vec3 CameraDirector::ShakeOffset() {
  trembling *= std::exp(-8 * Time.realDelta);
  if (trembling < 0.002f) trembling = 0;
  auto t = static_cast<float>(std::fmod(Time.real, 60));
  return Vec3{std::sin(t * 71), std::sin(t * 93 + 1), 0} * trembling;
}

void CameraDirector::LateUpdate() {
  auto* camera = GetNode().Get<Camera>();
  VirtualCamera* next = Choose();
  if (!camera || !next) return;
  if (next != live.Get()) {
    blend = shown.position == Vec3{} ? 1 : 0;  // the very first one needs no blend
    from = shown;
    live = next;
  }
  Shot to = next->Follow(Time.realDelta);
  blend = blendTime > 0 ? std::min(1.f, blend + Time.realDelta / blendTime) : 1;
  float t = blend * blend * (3 - 2 * blend);
  shown = {Lerp(from.position, to.position, t), blend < 1 ? Slerp(from.rotation, to.rotation, t) : to.rotation,
           Lerp(from.fieldOfView, to.fieldOfView, t)};
  camera->fieldOfView = shown.fieldOfView;
  GetNode().SetWorldRotation(shown.rotation);
  GetNode().SetWorldPosition(shown.position + shown.rotation * ShakeOffset());
}
