#include "engine/visual/Turning.h"

#include "base/Time.h"
#include "engine/Node.h"

REGISTER(Component, AutoRotate);
REGISTER(Component, TransformLock);

void AutoRotate::Update() {
  Quat step = Quat::FromEuler(rotationAxis * (rotationSpeed * Time.delta)), now = GetNode().WorldRotation();
  GetNode().SetWorldRotation(Normalized(isLocalRotate ? now * step : step * now));
}

void TransformLock::Created() {
  if (LockRotation) saved = GetNode().WorldRotation();
}
void TransformLock::LateUpdate() {
  if (LockRotation) GetNode().SetWorldRotation(saved);
}
