#pragma once
// Runs while the player is on the island. To enter a battle, send a request of IMainMapLogicEvent: this procedure
// stores the stage in the procedure data and changes to the loading procedure.
#include "game/common/IMainMapControl.h"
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
