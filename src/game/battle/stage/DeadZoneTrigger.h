#pragma once
#include "engine/Node.h"

// Water, holes: throws the hero back to a safe place.
class DeadZoneTrigger : public Component {
 public:
  std::string triggerParticle = "fx_trail_slimejump";
  Ref<Node> jumpToTrans;  // none: the camp
  bool isJump = true;
  float speed = 12;  // metres a second
  bool enableEmoji = true;
  RECORD(DeadZoneTrigger, triggerParticle, jumpToTrans, isJump, speed, enableEmoji)

  void TriggerEntered(Collider& other) override;
};
