#include "engine/visual/SaturationController.h"

#include "base/Log.h"

REGISTER(Component, SaturationController);

void SaturationController::Started() {
  camera = GetNode().Get<Camera>();
  if (!camera) return Log::Error("{}: ColorAdjustments未找到！", GetNode().Path());
  originalSaturation = camera->saturation;
}

void SaturationController::Destroyed() {
  if (saturationTween) saturationTween->Kill();
}

void SaturationController::FadeTo(float saturation, float seconds) {
  if (!camera) return;
  if (saturationTween) saturationTween->Kill();
  saturationTween = &Tween::To({*camera, "saturation"}, saturation, seconds);
}
