#pragma once
// Makes worn items (necklace, ring) hop, lean and stretch with the actor's figure. Purely visual.
#include "engine/Component.h"

class FollowPose : public Component {
 public:
  void LateUpdate() override;
};
