#include "game/online/ServerConfig.h"

#include "game/online/ChannelUtils.h"
#include "game/online/LeanCloudService.h"

Task<std::optional<ServerConfig::LeaderboardServerConfig>> ServerConfig::InitConfig() {
  std::optional<LeaderboardServerConfig> config;
  if (!LeanCloudService::IsEnabled()) co_return config;
  std::optional<Json> answer = co_await LeanCloudService::CallCloudFunctionAsync(
      "getLeaderboardConfig", Json::Object{{"channel", ChannelUtils::GetChannelName()}});
  if (answer && answer->As<Json::Object>()) config = FromJson<LeaderboardServerConfig>(*answer);
  co_return config;
}

void ServerConfig::Take(const LeaderboardServerConfig& answer) {
  m_modeToLeaderboardConfig.clear();
  for (const LeaderboardConfig& config : answer.configs)
    if (!config.mode.empty()) m_modeToLeaderboardConfig[config.mode] = config;
}
