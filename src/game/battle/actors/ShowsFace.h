#pragma once
// Turns the figure of a walking actor towards the camera, so that the player sees its face from the side too. Purely
// visual: the actor itself keeps its direction, and during a blow the figure of an enemy has it too.
#include "engine/Component.h"

class ShowsFace : public Component {
 public:
  void Enabled() override;
  void LateUpdate() override;

 private:
  float turn = 0;  // degrees from the actor's direction
};
