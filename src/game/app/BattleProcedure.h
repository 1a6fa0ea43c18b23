#pragma once
// A stage is being played. The battle runs itself; this procedure starts it, counts what happens in it, and writes down
// its result in the moment in which it is decided: whichever way the player leaves then, it stands.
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

  Pooled<BattleControl> _battleControl;
  StageInfo _stageInfo;
  // Of the secret realm. A request that names none keeps those of the last one.
  int _difficulty = 1, _star = 0;
  double nextNote = 0;  // in Time.real
  FrameHook::Listener onPause;
};

// Who has closed the game in a battle, or whom the phone did not let come back, has given it up: gives him what he
// found in it, and counts it. Nothing when there was none.
BattleControl::Loot GiveUpUnfinishedBattle();
