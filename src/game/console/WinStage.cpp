// Script steps that enter and win stages, at once or by a battle, and prepare for it. `win` and `learn` may come before
// `start`: the game then continues with that profile.
#include "engine/World.h"
#include "framework/Script.h"
#include "game/common/GameEvents.h"
#include "game/config/Stage.h"
#include "game/console/IslandPlayer.h"
#include "game/console/OpenProfile.h"
#include "game/hub/MainMapControl.h"
#include "game/player/GameTutorialData.h"
#include "game/player/StageData.h"

namespace {
void Win(const StageInfo& stage, bool withStars) {
  StageData& stages = Stages();
  // As the island would have shown it in between.
  if (StageStatus* last = stages.GetStageStatus(stages.CurrentStageInfo); last->State == StageState::Finishing)
    last->State = StageState::Finished;
  StageStatus* status = stages.GetStageStatus(stage);
  if (!status) FailStep("there is no such stage");
  status->State = std::max(status->State, StageState::Unlocked);
  stages.CurrentStageInfo = stage;
  if (stage.ChapterNo > 1) stages.ChangeChapterStatus(stage.ChapterNo - 1, ChapterStatus::Unlocked);
  if (withStars)
    for (GameTaskStatus& task : status->StageTask) task.isFinished = true;
  stages.StageWin(stage.ChapterNo, stage.StageNo, stage.StageType);
}
}  // namespace

// win 1 3 Normal: marks that stage and all on the way to it as won, and completes the whole tutorial. With `stars`
// behind it, all goals of that stage are reached.
SCRIPT_VERB(win, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  OpenProfile();
  for (const auto& row : Tables::TbStageData.DataList()) {
    const StageInfo before{row.Chapter, row.Id, row.StageType};
    const bool isOnTheWay = std::pair(row.Chapter, row.Id) <= std::pair(stage.ChapterNo, stage.StageNo);
    if (before.StageType == StageType::Normal && before.StageNo > 0 && isOnTheWay && before != stage &&
        !Stages().IsWon(before))
      Win(before, false);
  }
  Win(stage, args.Skip("stars"));
  Tutorial().TestFinishAll();
  co_return;
}

// greet: waits until the island has shown all that is new, and closes what it announces
SCRIPT_VERB(greet, ) { co_await IslandPlayer::GoToStage(); }

// learn talent: makes that part of the tutorial due again
SCRIPT_VERB(learn, args) {
  OpenProfile();
  std::erase(Tutorial().finishTutorialList, args.Next());
  Tutorial().SaveData();
  co_return;
}

// stand wood/stage1/trigger: puts the hero there on the island
SCRIPT_VERB(stand, args) {
  IslandPlayer::StandAt(NodeAt(args.Next()));
  co_return;
}

// enter 1 2 Normal: from the island into that battle, open or not; enter 3 1 Endless: into that floor
SCRIPT_VERB(enter, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  co_await IslandPlayer::GoToStage();
  if (stage.StageType == StageType::Endless)
    IMainMapLogicEvent::GotoEndlessBattle.Send(stage.ChapterNo);
  else if (IsActivity(stage.StageType))
    IMainMapLogicEvent::GotoActivityBattle.Send(stage);
  else
    IMainMapLogicEvent::GotoBattle.Send(stage);
  if (MainMapControl::Instance) FailStep("there is no such stage");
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
