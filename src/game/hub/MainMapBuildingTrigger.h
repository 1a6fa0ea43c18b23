#pragma once
// The ground in front of a stage, a gate or a mode on the island. Its owner subscribes to the two events, which only
// the hero raises. One who was sent to another place passes without OnEnter: its window would stop the hero.
#include "game/battle/stage/WalkToTap.h"

// OnEnter is repeated after an animation that kept the owner from reacting, and by a tap on the place.
class MainMapBuildingTrigger : public HeroPlace {
 public:
  float height = 0;      // metres, of what stands on the parent; a tap on it means this place, too
  bool barsWay = false;  // a gate: also notices a hero who was sent to what lies behind it
  bool isHeroHere = false;
  RECORD(MainMapBuildingTrigger, height, barsWay)

  bool IsReached() const override { return isHeroHere; }
  bool TakesTaps() const override { return GetNode().WorldScale().x > 0; }  // a gate that has not risen has no size
  float LandmarkHeight() const override { return height; }
  void TriggerEntered(Collider& other) override;
  void TriggerExited(Collider& other) override;
};
