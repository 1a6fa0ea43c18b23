#include "game/hub/MainMapBuildingTrigger.h"

#include "game/battle/actors/TestPlayer.h"

REGISTER(Component, MainMapBuildingTrigger);

void MainMapBuildingTrigger::TriggerEntered(Collider& other) {
  if (!other.GetNode().GetInParents<TestPlayer>()) return;
  isHeroHere = true;
  OnEnter.Call();
}
void MainMapBuildingTrigger::TriggerExited(Collider& other) {
  if (!other.GetNode().GetInParents<TestPlayer>()) return;
  isHeroHere = false;
  OnExit.Call();
}
