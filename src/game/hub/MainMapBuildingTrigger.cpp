#include "game/hub/MainMapBuildingTrigger.h"

#include "game/hub/InMainMapPlayer.h"

REGISTER(Component, MainMapBuildingTrigger);

void MainMapBuildingTrigger::TriggerEntered(Collider& other) {
  if (!other.GetNode().GetInParents<InMainMapPlayer>()) return;
  isHeroHere = true;
  OnEnter.Call();
}
void MainMapBuildingTrigger::TriggerExited(Collider& other) {
  if (!other.GetNode().GetInParents<InMainMapPlayer>()) return;
  isHeroHere = false;
  OnExit.Call();
}
