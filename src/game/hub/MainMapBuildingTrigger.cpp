#include "game/hub/MainMapBuildingTrigger.h"

#include "game/hub/InMainMapPlayer.h"

REGISTER(Component, MainMapBuildingTrigger);

void MainMapBuildingTrigger::TriggerEntered(Collider& other) {
  const auto* hero = other.GetNode().GetInParents<InMainMapPlayer>();
  if (!hero) return;
  isHeroHere = true;
  const auto* walk = hero->GetNode().Get<WalkToTap>();
  if (barsWay || !walk || !walk->Passes(*this)) OnEnter.Call();
}
void MainMapBuildingTrigger::TriggerExited(Collider& other) {
  if (!other.GetNode().GetInParents<InMainMapPlayer>()) return;
  isHeroHere = false;
  OnExit.Call();
}
