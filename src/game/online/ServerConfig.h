#pragma once
// The seasons of the ranked modes as the server has set them.
#include <optional>

#include "base/OrderedMap.h"
#include "base/Record.h"
#include "base/Task.h"

namespace GameMode {
inline const std::string ENDLESS = "endless", TOWER = "tower";
inline const std::string AllModes[] = {ENDLESS, TOWER};
}  // namespace GameMode

class ServerConfig {
 public:
  struct LeaderboardConfig {
    std::string mode;
    int currentSeason = 0;
    int previousSeason = 0;
    int64_t seasonEndUtc = 0;           // Unix seconds; the settlement ends with the season
    int settlementDurationSeconds = 0;  // before that end no results are taken any more
    int configVersion = 1;
    int64_t serverTimeOffsetMs = 0;
    std::string currentState;  // "active", "settling", "ended", or "" to go by the clock
    RECORD(LeaderboardConfig, mode, currentSeason, previousSeason, seasonEndUtc, settlementDurationSeconds,
           configVersion, serverTimeOffsetMs, currentState)
  };
  struct LeaderboardServerConfig {
    std::vector<LeaderboardConfig> configs;
    int64_t lastUpdateTimeUtc = 0;  // Unix seconds
    RECORD(LeaderboardServerConfig, configs, lastUpdateTimeUtc)
  };

  // Asks the server; none without an answer, as while the online services are switched off.
  static Task<std::optional<LeaderboardServerConfig>> InitConfig();
  void Take(const LeaderboardServerConfig& answer);

  const LeaderboardConfig* GetLeaderboardConfig(const std::string& mode) const {  // null when the server names none
    return m_modeToLeaderboardConfig.Find(mode);
  }

 private:
  OrderedMap<std::string, LeaderboardConfig> m_modeToLeaderboardConfig;
};
