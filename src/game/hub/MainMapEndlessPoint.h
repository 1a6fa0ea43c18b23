#pragma once
// The place on the island from which the endless mode, or the endless tower, is entered.
#include "base/Task.h"
#include "engine/Component.h"
#include "game/config/StageType.h"

class MainMapEndlessPoint : public Component {
 public:
  StageType stageType = StageType::Endless;  // Endless and Tower open a window; others only show if they are unlocked
  std::string systemName;                    // the feature that unlocks it; Endless and Tower set their own
  Ref<Node> unlockGo, lockedGo;
  Ref<Node> returnPointGo;  // where the hero arrives; outside the trigger
  RECORD(MainMapEndlessPoint, stageType, systemName, unlockGo, lockedGo, returnPointGo)

  void Created() override;
  void Started() override { RefreshState(); }

  Node* GetBornPoint() const { return returnPointGo.Get(); }
  void RefreshState();
  Task<> PlayStageUnlockAni();  // the mode has just become usable

 private:
  void ShowUnlocked(bool isUnlocked);
  void OnEnter();
  void OnExit();
};
