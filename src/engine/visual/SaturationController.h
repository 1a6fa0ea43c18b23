#pragma once
// On the main camera: the world loses its colours while the hero lies asleep, and many of them with the lamp.
#include "engine/animation/Tween.h"
#include "engine/visual/Camera.h"

class SaturationController : public Component {
 public:
  void TriggerDeathEffect() { FadeTo(Drained, 1); }
  void TriggerRespawnEffect() { FadeTo(originalSaturation, 0.5f); }
  void FadeTo(float saturation, float seconds);

  void Started() override;
  void Destroyed() override;

 private:
  static constexpr float Drained = 0.1f;
  Ref<Camera> camera;
  float originalSaturation = 1;
  Ref<Tween> saturationTween;
};
