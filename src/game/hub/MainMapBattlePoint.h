#pragma once
// The place on the island from which one stage is entered. It shows how far the player has come there in the difficulty
// that is selected, and opens the stage choice when the hero steps onto it.
#include "base/Task.h"
#include "engine/Component.h"
#include "game/config/StageType.h"

class MainMapBuildingTrigger;
struct StageStatus;

class MainMapBattlePoint : public Component {
 public:
  int chapter = 1, level = 1;
  // Set in the scene: markers of an open, a won and a closed stage, with their flags for the three difficulties.
  Ref<Node> unlockGo, finishedGo, lockedGo;
  Ref<Node> unlockFlagNormalGo, unlockFlagMiddleGo, unlockFlagHardGo;
  Ref<Node> flagNormalGo, flagMiddleGo, flagHardGo;
  Ref<Node> unlockAnimator, finishAnimator;
  Ref<Node> stageName;      // its WorldText says "2-1"
  Ref<Node> returnPointGo;  // where the hero arrives; outside the trigger, or its window would open at once
  Ref<Node> star1OnGo, star2OnGo, star3OnGo;
  Ref<Node> taskBubbleGo;  // a chest waits
  Ref<Node> arrowGo;       // towards the next stage; may be none
  RECORD(MainMapBattlePoint, chapter, level, unlockGo, finishedGo, lockedGo, unlockFlagNormalGo, unlockFlagMiddleGo,
         unlockFlagHardGo, flagNormalGo, flagMiddleGo, flagHardGo, unlockAnimator, finishAnimator, stageName,
         returnPointGo, star1OnGo, star2OnGo, star3OnGo, taskBubbleGo, arrowGo)

  void Created() override;
  void Started() override { RefreshState(); }

  Node* GetBornPoint() const { return returnPointGo.Get(); }
  void RefreshState();
  void RefreshStageTask();
  void SetStars(StageType stageType);
  void SetUnlockFlag(StageType stageType);
  void SetFinishFlag(StageType stageType);
  // Played when the stage was first won, and when it opens. Both note in the profile that it was seen; the second
  // leaves the saving to the next change.
  Task<> PlayStageFinishAni();
  Task<> PlayStageUnlockAni();

 private:
  StageStatus* Status() const;
  enum class Marker { Closed, Open, Won };
  void ShowMarkers(Marker marker);
  void ShowNextStageArrow();
  void OnExit();
  void ChangeStageType();
  void OpenStage();

  Ref<MainMapBuildingTrigger> trigger;
  StageType _curStageType = StageType::Normal;
};
