#pragma once
// The saved state of one task: of a stage, a day, a week, an activity, or an achievement.
#include "base/Record.h"

struct GameTaskStatus {
  int taskId = 0;
  bool isFinished = false;
  bool isCollected = false;  // its reward was taken

  static constexpr SavedAs Saved[] = {{"taskId", "id"}, {"isFinished", "f"}, {"isCollected", "c"}};
  RECORD_DECLARE()
};

struct GameTaskStatusWithProgress : GameTaskStatus {
  int CurrentProgress = 0;  // since the task's last reset, at most what its condition asks for

  using RecordBase = GameTaskStatus;
  static constexpr SavedAs Saved[] = {{"CurrentProgress", "p"}};
  RECORD_DECLARE()
};
