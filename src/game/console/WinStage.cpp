// Script steps that win stages, at once or by a battle, and prepare for it. `win` and `learn` may come before `start`:
// the game then continues with that profile.
#include "engine/World.h"
#include "framework/Script.h"
#include "game/common/GameEvents.h"
#include "game/console/IslandPlayer.h"
#include "game/console/OpenProfile.h"
#include "game/player/GameTutorialData.h"

// win 1 3 Normal: marks that stage as won, with all stars when `stars` follows, and completes the whole tutorial
SCRIPT_VERB(win, args) {
  StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  OpenProfile();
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

// learn talent: makes that part of the tutorial due again
SCRIPT_VERB(learn, args) {
  OpenProfile();
  std::erase(Tutorial().finishTutorialList, args.Next());
  Tutorial().SaveData();
  co_return;
}

// stand wood/stage1/trigger: puts the hero there on the island
SCRIPT_VERB(stand, args) {
  const Node* node = World::Find(args.Next());
  if (!node) FailStep("there is no such place");
  IslandPlayer::StandAt(*node);
  co_return;
}

// beat 2 1 Normal: from the island into that battle, and home with the loot; repeated after a loss
SCRIPT_VERB(beat, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  constexpr int Patience = 5;
  for (int tries = 0;; tries++) {
    if (tries == Patience) FailStep("the player has lost this battle {} times", Patience);
    co_await IslandPlayer::GoToStage(stage);
    if (co_await IslandPlayer::Fight([stage] { IMainMapLogicEvent::GotoBattle.Send(stage); })) co_return;
  }
}
