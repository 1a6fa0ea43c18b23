// Steps of scripts for the online side, which has its own clock and its own idea of when a season ends.
#include "framework/Script.h"
#include "game/player/LeaderboardData.h"

// season tower: what the entry window of that mode does when a new season has begun, down to the reward
SCRIPT_VERB(season, args) {
  const std::string mode = args.Next();
  co_await Leaderboards().ForceRefreshConfigAsync();
  co_await Leaderboards().CheckPrevLeaderboardReward(mode);
}
