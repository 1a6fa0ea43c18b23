#pragma once
// A window of a ranked mode. Refreshes when the ranking closes and when the next season begins: otherwise the player
// could pay for a run that does not count, or enter a dream not reached in this season.
#include "framework/Windows.h"
#include "game/player/LeaderboardData.h"

class RankedWindow : public Window {
 protected:
  virtual void ShowSeason() = 0;  // called again at each change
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
