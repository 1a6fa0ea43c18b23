#pragma once
// A figure that was hit flashes, and swells for a moment.
#include "engine/visual/Model.h"

class HurtEffect : public Component {
 public:
  Ref<Model> skinMesh;            // none: the first model on the node or below it
  float hurtDurationTime = 0.3f;  // seconds
  RECORD(HurtEffect, skinMesh, hurtDurationTime)

  // Starts the flash, or restarts it. `swell` is the part by which the figure grows at first.
  void Hurt(float swell = 0);
  void StopShow() { Show(0); }

  void Created() override;
  void Update() override;
  void Disabled() override { StopShow(); }

 private:
  void Show(float left);
  float left = 0;  // remaining part of the flash
  float swell = 0;
};
