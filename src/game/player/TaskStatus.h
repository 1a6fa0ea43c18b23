#pragma once
// The saved state of one task: of a stage, a day, a week, an activity, or an achievement.
#include <algorithm>

#include "base/Math.h"
#include "base/Record.h"

struct GameTaskStatus {
  int taskId = 0;
  bool isFinished = false;
  bool isCollected = false;  // its reward was taken
  bool IsCollectable() const { return isFinished && !isCollected; }

  static constexpr SavedAs Saved[] = {{"taskId", "id"}, {"isFinished", "f"}, {"isCollected", "c"}};
  RECORD_DECLARE()
};

struct GameTaskStatusWithProgress : GameTaskStatus {
  int CurrentProgress = 0;  // since the task's last reset, at most what its condition asks for

  // By 0 after an update, which may have lowered the goal. A finished task stays finished when the goal is raised.
  void Advance(int by, int goal) {
    const int64_t progress = int64_t{CurrentProgress} + by;
    if (progress >= goal) isFinished = true;
    CurrentProgress = static_cast<int>(std::min<int64_t>(progress, goal));
  }

  // For lists of tasks: claimable ones, then open ones from the most to the least advanced, then claimed ones.
  int64_t CalculateTaskSortOrder(int goal) const {
    if (isFinished) return isCollected ? 3000 : 1000;
    if (goal == 0) return 2000;
    return int64_t{2000} - RoundHalfEven(static_cast<float>(CurrentProgress) / static_cast<float>(goal) * 100);
  }

  using RecordBase = GameTaskStatus;
  static constexpr SavedAs Saved[] = {{"CurrentProgress", "p"}};
  RECORD_DECLARE()
};
