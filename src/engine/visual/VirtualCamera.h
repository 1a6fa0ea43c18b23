#pragma once
// What the main camera should show, and the director on the camera's node that chooses: the running virtual camera of
// the highest priority is shown, and a change blends from the current view to the new one.
#include "engine/Component.h"

class Camera;

struct Shot {
  Vec3 position;
  Quat rotation;
  float fieldOfView = 30;
};

// Looks at its target from `distance` metres away, always under the same angle.
class VirtualCamera : public Component {
 public:
  int priority = 0;
  Ref<Node> follow;  // null: it looks at its own node
  Vec3 offset;       // from the target to the point that is looked at, in the world's directions
  float tilt = 50;   // degrees down
  float turn = 0;    // degrees around the vertical
  float distance = 30.5f;
  float fieldOfView = 30;
  float damping = 0.25f;  // seconds that the view lags behind its target; 0: none
  RECORD(VirtualCamera, priority, follow, offset, tilt, turn, distance, fieldOfView, damping)

  // z of the nearest place that matters, set by the game: what lies before it is only scenery. The view follows its
  // target towards the viewer until this place, or the target itself, is where the lowest third of the picture begins.
  float front = -1e6f;

  void Cut() { isSettled = false; }  // jumps to the target in the next frame
  Shot Follow(float seconds);        // called by the director once a frame

 private:
  float LowestThird() const;
  Vec3 lookedAt, velocity;
  bool isSettled = false;
};

class CameraDirector : public Component {
 public:
  float blendTime = 0.8f;  // seconds from one virtual camera to the next
  float shake = 1;         // how much of every shock reaches this camera; 0: none
  RECORD(CameraDirector, blendTime, shake)

  // Shakes all directed cameras by this many metres at first; 0.1 is a hit, 0.5 an explosion.
  static void Shake(float strength);

  void LateUpdate() override;

 private:
  VirtualCamera* Choose() const;
  Vec3 ShakeOffset();
  Ref<VirtualCamera> live;
  Shot from, shown;
  float blend = 1;  // 0 to 1
  float trembling = 0;
};
