#pragma once
// Stands between all other procedures: leaves one scene and loads the next, which whoever changes to it has named in
// the procedure data. The first time it also waits until it is known who plays. Then, and whenever the game of another
// device goes on, it decides itself where that begins.
#include "base/Task.h"
#include "framework/Procedure.h"

class OnLoadingProcedure : public Procedure {
 public:
  void OnEnter(ProcedureMachine&) override;
  void OnLeave(ProcedureMachine& machine, bool isShutdown) override;

 private:
  Task<> OnLoading();
  static Task<bool> SignIn();        // false: this account may not play
  static Task<bool> WaitForCloud();  // false: this program is too old for the player's save
  static void ChooseBeginning();
  void LoadScene();
  void OnLoadingSceneComplete();
  void OnSceneMissing();

  std::string nextScene;
};
