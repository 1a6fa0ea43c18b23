#pragma once
// The ground in front of something on the island that waits for the hero: a stage, a gate, a mode. Whoever owns it
// joins its two events; nobody but the hero raises them.
#include "base/CallbackList.h"
#include "engine/Component.h"

class MainMapBuildingTrigger : public Component {
 public:
  // Entering is told once more when something that kept the owner from answering is over.
  CallbackList<> OnEnter{"OnEnter"}, OnExit{"OnExit"};
  bool isHeroHere = false;

  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
