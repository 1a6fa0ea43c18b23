#pragma once
// The ground in front of a stage, a gate or a mode on the island. Its owner subscribes to the two events, which only
// the hero raises.
#include "base/CallbackList.h"
#include "engine/Component.h"

class MainMapBuildingTrigger : public Component {
 public:
  CallbackList<> OnEnter{"OnEnter"}, OnExit{"OnExit"};
  bool isHeroHere = false;

  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
