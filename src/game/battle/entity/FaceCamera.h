#pragma once
// Keeps its node turned as the camera is, so that a flat thing in the world faces the player.
#include "engine/Component.h"

class FaceCamera : public Component {
 public:
  void LateUpdate() override;
};
