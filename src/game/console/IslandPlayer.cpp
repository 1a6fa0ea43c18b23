#include "game/console/IslandPlayer.h"

#include "base/Time.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "game/battle/stage/BattleControl.h"
#include "game/console/AutoPlayer.h"
#include "game/hub/InMainMapPlayer.h"
#include "game/hub/MainMapControl.h"
#include "game/hub/MainMapGate.h"
#include "game/player/StageData.h"
#include "ui/Pointer.h"

namespace {
bool IsOpen(const StageInfo& stage) {
  const StageStatus* status = Stages().GetStageStatus(stage);
  return status && status->State >= StageState::Unlocked;
}

// Waits for the next scene or window, and a second more.
template <class F>
Task<> Reach(F isThere) {
  for (double end = Time.real + 20; !isThere(); co_await NextFrame())
    if (Time.real > end) FailStep("the next scene or window did not appear in time");
  co_await DelayReal(1);
}

void TapIfThere(const char* path) {
  if (Node* button = World::Find(path)) Pointer::Tap(*button);
}
}  // namespace

void IslandPlayer::StandAt(const Node& node) {
  if (!MainMapControl::Instance || !MainMapControl::Instance->mainMapPlayer) FailStep("there is no hero on the island");
  MainMapControl::Instance->mainMapPlayer->SetPosition(node.WorldPosition());
}

Task<> IslandPlayer::GoToStage(StageInfo stage) {
  bool isCalm = false;
  for (double end = Time.real + 60; Time.real < end; co_await DelayReal(0.5f)) {
    if (BattleControl::Instance && BattleControl::Instance->IsStageGuide)
      FailStep("a new player begins in the first battle; `win 1 1 Normal` before `start` skips it");
    TapIfThere("UIFunctionInfo/root/btnClose/m_btnGoBattle");
    isCalm = World::Find("UIMainBase") && !MainMapControl::Instance->IsPlayAni;
    if (!isCalm) continue;
    if (IsOpen(stage)) co_return;
    for (MainMapGate* gate : World::FindAll<MainMapGate>())
      if (gate->chapter == stage.ChapterNo - 1) StandAt(gate->trigger->GetNode());
  }
  if (!isCalm && World::Find("UILogin")) FailStep("the game waits for `tap UILogin/content/m_btnLogin`");
  if (!isCalm) FailStep("the island is not shown; `start` opens it, `leave` ends a battle");
  FailStep("stage {}-{} could not be reached; the player has {} stars", stage.ChapterNo, stage.StageNo,
           Stages().GetTotalStageStarCount());
}

// The last drops fall after the battle, and count when the loot window opens.
Task<bool> IslandPlayer::Fight(std::function<void()> enter) {
  enter();
  co_await Reach([] { return BattleControl::Instance.Get(); });
  co_await AutoPlayer::FightOut();
  const bool isWon = Run().IsGameWin;
  co_await Reach([] {
    TapIfThere("UIGameoverPanel/m_btnMask");
    return World::Find("UIPackUpPanel");
  });
  co_await Reach([] {
    TapIfThere("UIPackUpPanel/safeTop/ContinueRoot/m_btnContinue");
    return MainMapControl::Instance.Get();
  });
  co_return isWon;
}
