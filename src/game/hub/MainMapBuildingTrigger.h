#pragma once
// The ground in front of a stage, a gate or a mode on the island. Its owner subscribes to the two events, which only
// the hero raises.
#include "game/battle/stage/WalkToTap.h"

// OnEnter is repeated after an animation that kept the owner from reacting, and by a tap on the place.
class MainMapBuildingTrigger : public HeroPlace {
 public:
  bool isHeroHere = false;

  bool IsReached() const override { return isHeroHere; }
  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
