#include "game/hub/MainMapBuildingTrigger.h"

#include "game/hub/InMainMapPlayer.h"

REGISTER(Component, MainMapBuildingTrigger);

void MainMapBuildingTrigger::TriggerEntered(Collider& other) {
  if (other.GetNode().GetInParents<InMainMapPlayer>()) OnEnter.Call();
}
void MainMapBuildingTrigger::TriggerExited(Collider& other) {
  if (other.GetNode().GetInParents<InMainMapPlayer>()) OnExit.Call();
}
