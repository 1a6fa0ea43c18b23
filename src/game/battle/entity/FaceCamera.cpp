#include "game/battle/entity/FaceCamera.h"

#include "engine/Node.h"
#include "engine/visual/Camera.h"

REGISTER(Component, FaceCamera);

void FaceCamera::LateUpdate() {
  if (const Camera* camera = Camera::Main()) GetNode().SetWorldRotation(camera->GetNode().WorldRotation());
}
