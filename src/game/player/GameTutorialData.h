#pragma once
// The tutorial: main steps, each a chain of small steps. The first unfinished one in the table that is due runs; one
// that is not due yet holds up none behind it. Windows ask whether the small step that concerns them is next, put the
// highlight on their control, and report it finished.
//
// From a main step's first small step to its last, nothing is written to the save file: after a restart in between, the
// player is back before it and repeats the whole step. A step that has not begun, or that the player has left, does not
// block saving.
#include <functional>

#include "base/Task.h"
#include "game/save/GameDataBase.h"

class Node;
namespace Config {
struct GameTutorial;
}

class GameTutorialData : public GameDataBase {
 public:
  std::vector<std::string> finishTutorialList;       // main steps
  std::vector<std::string> finishedConditionGuides;  // hints that were shown once

  void StartTutorialCheck();  // selects the main step that waits for the player; aborts one that is half done
  bool IsRunningTutorial(std::string_view bigStep, std::string_view smallStep) const;
  bool IsMainTutorialRunning(std::string_view bigStep) const;
  bool FinishSmallStep(const std::string& bigStep, const std::string& smallStep);  // false when it was not the next one
  static std::pair<std::string, Vec2> GetTutorialTipText(const std::string& bigStep, const std::string& smallStep);

  // Highlights the control if this small step is the next one. The window handles the control and finishes the step.
  void CheckShow(const std::string& bigStep, const std::string& smallStep, Node* control, float delayShow = 0) const;
  static void DirectShow(const std::string& bigStep, const std::string& smallStep, Node& control,  // in any case
                         std::function<void()> onTargetClicked = {}, float delayShow = 0);

  // Hints that are shown once, when their occasion comes: a highlight on the given control.
  bool CanShowChestGuide() const;
  bool TryShowChestGuide(Node& chestBtn, std::function<void()> onClick);
  bool TryShowStageTypeChangeGuide(Node& middleTypeBtn, std::function<void()> onClick);

  void TestFinishAll();  // for developer pages

  bool isFinishAll = false;  // every main step

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  void Start(const Config::GameTutorial& step);
  void HoldSave();
  Task<> HoldSaveWhileGuided();
  Task<> FinishBigStep();
  const Config::GameTutorial* NextGuide(std::string_view trigger) const;
  bool TryShow(std::string_view trigger, Node& button, std::function<void()> onClick);

  std::string currentBigStep;                    // "" while none runs
  std::vector<std::string> currentAllSmallStep;  // those left, the next one first
  bool isInit = false;
  bool isInTutorial = false;   // the current one is half done
  bool isWritingStep = false;  // a finished step is being written: nothing may block saving
};

GameTutorialData& Tutorial();  // of the current profile
