#pragma once
// Runs while a stage is played: starts the battle, collects task progress, and records the result as soon as it is
// decided, so that it counts however the player leaves.
#include "framework/FrameLoop.h"
#include "framework/Procedure.h"
#include "game/battle/stage/BattleControl.h"

class BattleProcedure : public Procedure {
 public:
  void OnInit(ProcedureMachine&) override;
  void OnEnter(ProcedureMachine& machine) override;
  void OnUpdate(ProcedureMachine&, float elapsed, float realElapsed) override;
  void OnLeave(ProcedureMachine&, bool isShutdown) override;

 private:
  void BackToMainMap();
  void RecordResult();
  void SaveSoon();

  Pooled<BattleControl> _battleControl;
  StageInfo _stageInfo;
  // Only for the secret realm. A request without them keeps the last values.
  int _difficulty = 1, _star = 0;
  double nextSnapshot = 0;  // when the progress is saved next, in Time.real
  FrameHook::Listener onPause;
};

// Ends the battle that the last run of the game left unfinished, if any: counts it as lost unless it was decided, puts
// the loot found so far into the bag, and returns it.
BattleControl::Loot GiveUpUnfinishedBattle();
