#pragma once
// The ranked results of the endless and the tower mode. Nothing is submitted while the online services are switched
// off.
#include "base/Task.h"
#include "game/common/Singleton.h"

class LeaderboardManager : public Singleton<LeaderboardManager> {
 public:
  // False when the result should have reached the leaderboard and did not. Season 0 is the running one; times are
  // seconds.
  Task<bool> SubmitEndlessLevelResultAsync(int /*level*/, bool /*isCompleted*/, float /*finishTime*/,
                                           float /*progress*/, int /*deadCount*/, int /*progressScore*/,
                                           int /*timeScore*/, int /*surviveScore*/, int /*bestScore*/,
                                           int /*seasonId*/) {
    co_return true;
  }
  Task<bool> SubmitTowerLevelResultAsync(int /*finishWave*/, float /*totalTime*/, int /*bestScore*/, int /*seasonId*/) {
    co_return true;
  }
  // What the signed-in player is called; empty while nobody is.
  Task<std::string> GetUserNicknameAsync() { co_return ""; }
};
