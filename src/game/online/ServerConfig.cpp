#include "game/online/ServerConfig.h"

void ServerConfig::Take(const LeaderboardServerConfig& answer) {
  m_modeToLeaderboardConfig.clear();
  for (const LeaderboardConfig& config : answer.configs)
    if (!config.mode.empty()) m_modeToLeaderboardConfig[config.mode] = config;
}
