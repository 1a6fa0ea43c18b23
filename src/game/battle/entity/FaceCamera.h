#pragma once
// Gives its node the rotation of the camera, so that a flat thing in the world faces the player.
#include "engine/Component.h"

class FaceCamera : public Component {
 public:
  void LateUpdate() override;
};
