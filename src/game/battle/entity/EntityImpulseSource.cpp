#include "game/battle/entity/EntityImpulseSource.h"

#include "base/Preferences.h"
#include "engine/visual/VirtualCamera.h"

REGISTER(Component, EntityImpulseSource);

void EntityImpulseSource::GenerateImpulse(Vec3 direction) const {
  constexpr float MetresOfPicture = 0.1f;  // for an impulse of length 1
  if (Settings.Get("Setting.Vibrate", true)) CameraDirector::Shake(MetresOfPicture * direction.Length());
}
