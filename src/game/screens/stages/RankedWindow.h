#pragma once
// A window of a ranked mode. It looks again when the ranking closes for the count and when the next season begins:
// nobody pays for a run whose result is not taken, or enters a dream that he has not reached this time.
#include "framework/Windows.h"
#include "game/player/LeaderboardData.h"

class RankedWindow : public Window {
 protected:
  virtual void ShowSeason() = 0;  // whatever depends on it; again at each change
  Task<> FollowSeason(std::string mode) {
    const auto now = [&mode] {
      return std::pair(Leaderboards().GetCurrentSeasonId(mode), Leaderboards().GetLeaderboardState(mode));
    };
    while (true) {
      const auto shown = now();
      ShowSeason();
      while (now() == shown) co_await DelayReal(1);
    }
  }
};
