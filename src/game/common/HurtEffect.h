#pragma once
// A figure that was hit flashes, and swells for a moment.
#include "engine/animation/Curve.h"
#include "engine/visual/Model.h"

class HurtEffect : public Component {
 public:
  Ref<Model> skinMesh;                    // none: the first model on the node or below it
  std::vector<Ref<Model>> extraMeshList;  // flash with it
  // From the hit to the end of the flash. Brief: a crowd under fire would stay pale and lose its colours.
  Gradient hurtColor{{{0, {1, 1, 1, 1}, {}}, {1, {1, 1, 1, 0}, Ease::OutQuart}}};
  float hurtDurationTime = 0.3f;  // seconds
  RECORD(HurtEffect, skinMesh, extraMeshList, hurtColor, hurtDurationTime)

  // Starts the flash, or restarts it. `swell` is the part by which the figure grows at first.
  void Hurt(float swell = 0);
  void TestHurt() { Hurt(); }
  void SetSkinMesh(Model* model);  // flashes from now on
  void StopShow() { Show(0); }

  void Created() override;
  void Update() override;
  void Disabled() override { StopShow(); }

 private:
  void Show(float left);
  float left = 0;  // remaining part of the flash
  float swell = 0;
};
