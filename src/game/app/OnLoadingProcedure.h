#pragma once
// Runs between all other procedures and loads the next scene, which the caller has named in the procedure data. The
// first time it also waits for the sign-in. Then, and whenever a save from another device replaces the game, it chooses
// the first scene itself.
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
