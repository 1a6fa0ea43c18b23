#pragma once
// What an actor wears (necklace, ring) hops, leans and stretches as the actor's own figure does. Only for the eye.
#include "engine/Component.h"

class FollowPose : public Component {
 public:
  void LateUpdate() override;
};
