// Steps of scripts that stand in for battles. They may come before the game starts: it goes on with this player.
#include "base/Time.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/ScriptPlayer.h"
#include "game/common/GameEvents.h"
#include "game/hub/InMainMapPlayer.h"
#include "game/hub/MainMapControl.h"
#include "game/hub/MainMapGate.h"
#include "game/player/GameData.h"
#include "game/player/GameSaveStore.h"
#include "game/player/GameTutorialData.h"
#include "ui/Pointer.h"

// win 1 3 Normal: as after that battle, with all stars when `stars` follows; the player needs no lessons any more
SCRIPT_VERB(win, args) {
  StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  if (!GameData::IsValid()) GameSaveStore::SetCurrentObjectId("testUser");
  StageData& stages = Stages();
  // As the island would have shown it in between.
  if (StageStatus* last = stages.GetStageStatus(stages.CurrentStageInfo); last->State == StageState::Finishing)
    last->State = StageState::Finished;
  StageStatus* status = stages.GetStageStatus(stage);
  if (!status) FailStep("there is no such stage");
  status->State = std::max(status->State, StageState::Unlocked);
  stages.CurrentStageInfo = stage;
  if (stage.ChapterNo > 1) stages.ChangeChapterStatus(stage.ChapterNo - 1, ChapterStatus::Unlocked);
  if (args.Skip("stars"))
    for (GameTaskStatus& task : status->StageTask) task.isFinished = true;
  stages.StageWin(stage.ChapterNo, stage.StageNo, stage.StageType);
  Tutorial().TestFinishAll();
  co_return;
}

// learn talent: that lesson is still to come
SCRIPT_VERB(learn, args) {
  std::erase(Tutorial().finishTutorialList, args.Next());
  Tutorial().SaveData();
  co_return;
}

namespace {
bool IsOpen(const StageInfo& stage) {
  const StageStatus* status = Stages().GetStageStatus(stage);
  return status && status->State >= StageState::Unlocked;
}

void StandAt(const Node& node) {
  if (!MainMapControl::Instance || !MainMapControl::Instance->mainMapPlayer) FailStep("there is no hero on the island");
  MainMapControl::Instance->mainMapPlayer->SetPosition(node.WorldPosition());
}

// Until the next scene stands, and a second to look around.
template <class F>
Task<> Reach(F isThere) {
  for (double end = Time.real + 20; !isThere(); co_await NextFrame())
    if (Time.real > end) FailStep("the next scene does not come");
  co_await DelayReal(1);
}

// Reads what is new on the island, and goes to the gate that still keeps him from the stage.
Task<> ComeTo(StageInfo stage) {
  for (double end = Time.real + 60; Time.real < end; co_await DelayReal(0.5f)) {
    if (Node* read = World::Find("UIFunctionInfo/root/btnClose/m_btnGoBattle")) Pointer::Tap(*read);
    if (!World::Find("UIMainBase") || MainMapControl::Instance->IsPlayAni) continue;
    if (IsOpen(stage)) co_return;
    for (MainMapGate* gate : World::FindAll<MainMapGate>())
      if (gate->chapter == stage.ChapterNo - 1) StandAt(gate->trigger->GetNode());
  }
  FailStep("the way there stays closed, with {} stars", Stages().GetTotalStageStarCount());
}
}  // namespace

// stand wood/stage1/trigger: the hero has gone there on the island
SCRIPT_VERB(stand, args) {
  const Node* node = World::Find(args.Next());
  if (!node) FailStep("there is no such place");
  StandAt(*node);
  co_return;
}

// beat 2 1 Normal: from the island into that battle, and home with the loot; who loses tries again
SCRIPT_VERB(beat, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  constexpr int Patience = 5;
  for (int tries = 0;; tries++) {
    if (tries == Patience) FailStep("{} battles are lost", Patience);
    co_await ComeTo(stage);
    IMainMapLogicEvent::GotoBattle.Send(stage);
    co_await Reach([] { return BattleControl::Instance.Get(); });
    co_await ScriptPlayer::FightOut();
    const bool isWon = Run().IsGameWin;
    IBattleLogicEvent::BackToMainMap.Send();
    co_await Reach([] { return MainMapControl::Instance.Get(); });
    if (isWon) co_return;
  }
}
