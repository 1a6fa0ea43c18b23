#pragma once
// The gate at the end of a chapter, and the road behind it to the next one. The gate appears when every normal stage of
// its chapter is won, tells how many stars the next chapter needs, and opens when the hero steps up to it with enough
// of them. Its progress is kept as the chapter's ChapterStatus, which only moves forward.
#include "base/Task.h"
#include "engine/Component.h"
#include "game/hub/MainMapBuildingTrigger.h"
#include "game/player/StageData.h"

class Animator;

class MainMapGate : public Component {
 public:
  int chapter = 0;
  Ref<MainMapBuildingTrigger> trigger;
  Ref<Node> gateBubbleGo;  // with an Animator
  Ref<Node> starNumberTmp, unlockTipTmp;
  RECORD(MainMapGate, chapter, trigger, gateBubbleGo, starNumberTmp, unlockTipTmp)

  void Created() override;
  void Started() override;

  void InitBubble();
  void CheckChapterStatus();  // shows the saved status; a hidden gate of a won chapter becomes ReadyToShow
  Task<> PlayShowAni();
  Task<> PlayReadyToUnlock();
  Task<> PlayUnlockAni();

 private:
  void ChangeStatus(ChapterStatus status);
  void Play(std::string_view state);
  Task<> OpenNextChapter();
  void OnEnter();
  void OnExit();

  ChapterStatus _chapterStatus = ChapterStatus::Default;
};

class MainMapConnection : public Component {
 public:
  int chapter = 0;  // the one that it leads out of
  RECORD(MainMapConnection, chapter)

  void Started() override { RefreshState(); }
  void RefreshState();
  Task<> PlayRoadOpenAni();
};
