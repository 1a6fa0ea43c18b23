#pragma once
// The player is on the island between battles. Whoever wants to enter a battle sends a request of IMainMapLogicEvent;
// this procedure alone answers it: it notes what is to be played and lets the loading procedure go there.
#include "game/common/SceneControl.h"
#include "game/common/StageInfo.h"

class MainMapProcedure : public Procedure {
 public:
  void OnEnter(ProcedureMachine& machine) override;
  void OnUpdate(ProcedureMachine&, float elapsed, float realElapsed) override;
  void OnLeave(ProcedureMachine&, bool isShutdown) override;

 private:
  void GotoBattle(StageInfo stageInfo);
  void GotoSecretBattle(StageInfo stageInfo, int difficulty, int star);
  void GotoActivityBattle(StageInfo stageInfo);
  void GotoEndlessBattle(int floor);
  void GotoTowerBattle();

  Pooled<IMainMapControl> mainMapControl;
};
