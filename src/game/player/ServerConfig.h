#pragma once
// The seasons of the ranked modes as the server has set them, and what the profile asks of that server.
#include <optional>

#include "base/Contains.h"
#include "base/Hook.h"
#include "base/OrderedMap.h"
#include "base/Record.h"
#include "base/Task.h"

namespace GameMode {
inline const std::string ENDLESS = "endless", TOWER = "tower";
inline const std::string AllModes[] = {ENDLESS, TOWER};
inline bool IsValidMode(std::string_view mode) { return Contains(AllModes, mode); }
}  // namespace GameMode

class ServerConfig : public Referable {
 public:
  struct LeaderboardConfig {
    std::string mode;
    int currentSeason = 0;
    int previousSeason = 0;
    int64_t seasonEndUtc = 0;           // Unix seconds; the settlement ends with the season
    int settlementDurationSeconds = 0;  // how long before that end results are refused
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

  Task<bool> InitConfig();  // asks the server; without an answer it stays as it was
  void Take(const LeaderboardServerConfig& answer) {
    m_modeToLeaderboardConfig.clear();
    for (const LeaderboardConfig& config : answer.configs)
      if (!config.mode.empty()) m_modeToLeaderboardConfig[config.mode] = config;
    m_lastUpdateTimeUtc = answer.lastUpdateTimeUtc;
  }

  const LeaderboardConfig* GetLeaderboardConfig(const std::string& mode) const {  // null when the server names none
    return m_modeToLeaderboardConfig.Find(mode);
  }
  int GetLeaderboardSeason(const std::string& mode) const {  // 0 when the server names none
    return m_modeToLeaderboardConfig.Get(mode).currentSeason;
  }
  int64_t GetLeaderboardConfigLastUpdateUtc() const { return m_lastUpdateTimeUtc; }

 private:
  OrderedMap<std::string, LeaderboardConfig> m_modeToLeaderboardConfig;
  int64_t m_lastUpdateTimeUtc = 0;
};

struct SeasonResultResponse {
  bool participated = false;
  std::optional<int> rank;  // none: not ranked in that season
  bool claimed = false;     // its reward
  RECORD(SeasonResultResponse, participated, rank, claimed)
};

struct EndlessLevelScore;

// Set by the online services. While these are switched off, requests return none.
struct RankingServer {
  Hook<Task<std::optional<ServerConfig::LeaderboardServerConfig>>()> GetConfig;
  Hook<Task<std::optional<SeasonResultResponse>>(std::string mode, int seasonId)> GetSeasonResult, ClaimSeasonReward;
  // Results go to the running season; times are seconds.
  Hook<void(int level, bool isCompleted, float finishTime, float progress, int deadCount, const EndlessLevelScore&)>
      SubmitEndlessResult;
  Hook<void(int finishWave, float totalTime, int bestScore)> SubmitTowerResult;
};
inline RankingServer Ranking;

inline Task<bool> ServerConfig::InitConfig() {
  const std::optional<LeaderboardServerConfig> answer = co_await Ranking.GetConfig();
  if (answer) Take(*answer);
  co_return answer.has_value();
}
