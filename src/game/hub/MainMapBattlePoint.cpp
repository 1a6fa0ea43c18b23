#include "game/hub/MainMapBattlePoint.h"

#include <fmt/format.h>

#include "engine/animation/Animator.h"
#include "framework/Windows.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"
#include "game/hub/ConnectionCamera.h"
#include "game/hub/MainMapBuildingTrigger.h"
#include "game/hub/MainMapControl.h"
#include "game/player/GameTutorialData.h"
#include "game/player/StageData.h"
#include "ui/WorldText.h"

REGISTER(Component, MainMapBattlePoint);

namespace {
void Show(Node* node, bool isShown) {
  if (node) node->SetActive(isShown);
}

// Hidden markers do not shake.
void Shake(Node* marker) {
  if (marker && marker->IsActiveInTree()) Animator::PlayOn(marker, "Shake");
}

void ShowLight(Node* marker) {
  if (marker) ShowEffectOnce("fx_once_levelup", marker->WorldPosition(), nullptr);
}

// Shows the one of three flags that belongs to the difficulty, from Normal to Hard. Expert, Endless and Bonus have no
// flag and change nothing; throws std::out_of_range for the tower and the activities.
void ShowFlag(std::initializer_list<Ref<Node>> flags, StageType stageType) {
  using enum StageType;
  for (StageType without : {None, Expert, Endless, Bonus, All})
    if (stageType == without) return;
  if (stageType > Hard) throw std::out_of_range("stageType");
  StageType own = Normal;
  for (const Ref<Node>& flag : flags) {
    Show(flag.Get(), own == stageType);
    own = static_cast<StageType>(static_cast<int>(own) + 1);
  }
}
}  // namespace

void MainMapBattlePoint::Created() {
  trigger = GetNode().GetInChildren<MainMapBuildingTrigger>();
  if (!trigger) return Log::Error("Could not find BuildingTrigger.");
  trigger->OnEnter.Add<&MainMapBattlePoint::OpenStage>(this);
  trigger->OnExit.Add<&MainMapBattlePoint::OnExit>(this);
  if (stageName) stageName->Get<WorldText>()->text = fmt::format("{}-{}", chapter, level);
  OnStageTypeChange.Add<&MainMapBattlePoint::ChangeStageType>(this);
  OnStageTaskChestChange.Add<&MainMapBattlePoint::RefreshStageTask>(this);
}

StageStatus* MainMapBattlePoint::Status() const { return Stages().GetStageStatus({chapter, level, _curStageType}); }

// ---- What it shows

void MainMapBattlePoint::RefreshState() {
  _curStageType = Stages().CurStageType;
  SetStars(_curStageType);
  RefreshStageTask();
  Show(arrowGo.Get(), false);
  const StageStatus* status = Status();
  switch (status ? status->State : StageState::Locked) {
    case StageState::Locked:
      return ShowMarkers(Marker::Closed);
    case StageState::Unlocking:
      ShowMarkers(Marker::Closed);
      return SetUnlockFlag(_curStageType);
    case StageState::Unlocked:
      ShowMarkers(Marker::Open);
      Shake(unlockAnimator.Get());
      ShowLight(unlockGo.Get());
      return SetUnlockFlag(_curStageType);
    case StageState::Finishing:
      ShowMarkers(Marker::Open);
      ShowLight(unlockGo.Get());
      return SetFinishFlag(_curStageType);
    case StageState::Finished:
      ShowMarkers(Marker::Won);
      SetFinishFlag(_curStageType);
      Shake(unlockAnimator.Get());
      return ShowNextStageArrow();
    case StageState::None:
    case StageState::All:
      return;
  }
  throw std::out_of_range("StageState");
}

// The marker of a closed stage also stands under that of a won one.
void MainMapBattlePoint::ShowMarkers(Marker marker) {
  Show(unlockGo.Get(), marker == Marker::Open);
  Show(lockedGo.Get(), marker != Marker::Open);
  Show(finishedGo.Get(), marker == Marker::Won);
  Show(stageName.Get(), marker != Marker::Closed);
}

void MainMapBattlePoint::SetStars(StageType stageType) {
  const StageStatus* status = Stages().GetStageStatus({chapter, level, stageType});
  int lit = status ? status->GetFinishStageTaskCount() : 0;
  for (const Ref<Node>& star : {star1OnGo, star2OnGo, star3OnGo}) {
    Show(star.Get(), lit-- > 0);
    if (auto* model = star ? star->Get<Model>() : nullptr)
      model->tint = StageStarColor::GetStarColorByStageType(stageType);
  }
}

void MainMapBattlePoint::RefreshStageTask() {
  const StageStatus* status = Status();
  Show(taskBubbleGo.Get(), status && status->HasChest());
}

void MainMapBattlePoint::SetUnlockFlag(StageType stageType) {
  ShowFlag({unlockFlagNormalGo, unlockFlagMiddleGo, unlockFlagHardGo}, stageType);
}
void MainMapBattlePoint::SetFinishFlag(StageType stageType) {
  ShowFlag({flagNormalGo, flagMiddleGo, flagHardGo}, stageType);
}

void MainMapBattlePoint::ShowNextStageArrow() {
  if (arrowGo && Stages().DoesNextWait({chapter, level, _curStageType})) arrowGo->SetActive(true);
}

// ---- What the player has just reached. These run for normal stages only, whatever difficulty is selected.

Task<> MainMapBattlePoint::PlayStageFinishAni() {
  ShowMarkers(Marker::Won);
  Animator::PlayOn(finishAnimator.Get(), "Show");
  Stages().SetStageState(chapter, level, StageType::Normal, StageState::Finished, true);
  co_await Delay(1);
  ShowNextStageArrow();
}

Task<> MainMapBattlePoint::PlayStageUnlockAni() {
  ConnectionCamera camera(GetNode());
  co_await Delay(0.5);
  Show(unlockGo.Get(), true);
  Show(lockedGo.Get(), false);
  Show(finishedGo.Get(), false);
  Animator::PlayOn(unlockAnimator.Get(), "Shake");
  ShowLight(unlockGo.Get());
  co_await Delay(1);
  Stages().SetStageState(chapter, level, StageType::Normal, StageState::Unlocked, false);
  Show(stageName.Get(), true);
}

// ---- The hero

void MainMapBattlePoint::OnExit() { Windows::Close("UILevelChoose"); }

// The window has closed itself where the stage is closed, and comes back where it is open.
void MainMapBattlePoint::ChangeStageType() {
  RefreshState();
  if (trigger->isHeroHere && !Windows::IsOpen(Windows::Named("UILevelChoose"))) OpenStage();
}

void MainMapBattlePoint::OpenStage() {
  const StageStatus* status = Status();
  if (!MainMapControl::Instance || MainMapControl::Instance->IsPlayAni) return;
  if (!status || status->State < StageState::Unlocked) return;
  Windows::Show("UILevelChoose", StageInfo{chapter, level, _curStageType});
  auto* joystick = JoystickControl::Instance();
  if (joystick && Tutorial().CanShowChestGuide()) joystick->CancelTouch();
  Animator::PlayOn(status->State > StageState::Unlocked ? finishAnimator.Get() : unlockAnimator.Get(), "Shake");
}
