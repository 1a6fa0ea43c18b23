#include "game/hub/MainMapEndlessPoint.h"

#include "framework/Windows.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/JoystickControl.h"
#include "game/hub/ConnectionCamera.h"
#include "game/hub/MainMapBuildingTrigger.h"
#include "game/hub/MainMapControl.h"
#include "game/player/GameUnlockData.h"

REGISTER(Component, MainMapEndlessPoint);

void MainMapEndlessPoint::Created() {
  auto* trigger = GetNode().GetInChildren<MainMapBuildingTrigger>();
  if (!trigger) return Log::Error("Could not find BuildingTrigger.");
  trigger->OnEnter.Add<&MainMapEndlessPoint::OnEnter>(this);
  trigger->OnExit.Add<&MainMapEndlessPoint::OnExit>(this);
  if (stageType == StageType::Tower) systemName = "towerSystem";
  if (stageType == StageType::Endless) systemName = "endlessSystem";
}

void MainMapEndlessPoint::RefreshState() { ShowUnlocked(Unlocks().IsUseUnlock(systemName)); }

void MainMapEndlessPoint::ShowUnlocked(bool isUnlocked) {
  if (unlockGo) unlockGo->SetActive(isUnlocked);
  if (lockedGo) lockedGo->SetActive(!isUnlocked);
}

Task<> MainMapEndlessPoint::PlayStageUnlockAni() {
  ConnectionCamera camera(GetNode());
  co_await Delay(0.5);
  ShowUnlocked(true);
  ShowEffectOnce("fx_once_levelup", (unlockGo ? *unlockGo : GetNode()).WorldPosition(), nullptr);
  co_await Delay(1);
  Unlocks().SetFeatureOld(systemName);
}

void MainMapEndlessPoint::OnEnter() {
  if (!MainMapControl::Instance || MainMapControl::Instance->IsPlayAni) return;
  if (!Unlocks().IsUseUnlock(systemName)) return;
  if (stageType == StageType::Endless) Windows::Show("UIEndlessLevelChoosePanel");
  if (stageType != StageType::Tower) return;
  Windows::Show("UIEndlessTowerPanel");
  if (auto* joystick = JoystickControl::Instance()) joystick->CancelTouch();
}

// The panel of the endless mode covers the screen and has a button of its own to close it.
void MainMapEndlessPoint::OnExit() {
  if (stageType == StageType::Tower) Windows::Close("UIEndlessTowerPanel");
}
