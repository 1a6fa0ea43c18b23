#include "game/player/LeaderboardData.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/config/Season.h"
#include "game/player/BagData.h"
#include "game/player/PurchaseData.h"
#include "game/player/StageData.h"
#include "game/save/GameSaveStore.h"

namespace {
using enum LeaderboardSeasonState;

int64_t GetServerNowUtcSeconds() { return Util::DateUtils::GetUTCTimeSeconds(); }

std::string HistoryKey(const std::string& mode, int seasonId) { return FormatText("{0}_{1}", mode, seasonId); }

// The server's state overrides the clock.
LeaderboardSeasonState EvaluateLeaderboardState(const LeaderboardRuntimeInfo& season, int64_t now) {
  if (!season.serverState.empty()) return ToLeaderboardSeasonState(season.serverState);
  return now < season.seasonEndUtc ? Active : now < season.settlementEndUtc ? Settling : Ended;
}

// When the season leaves the state that it is in. After its end the server is asked until it names the next one: its
// clock may be some seconds behind.
int64_t NextBoundary(const LeaderboardRuntimeInfo& season) {
  return season.state == Active ? season.seasonEndUtc : season.settlementEndUtc;
}

std::vector<Config::RewardBean> SeasonRewards(const std::string& mode, int rank) {
  for (const Config::LeaderboardRewardTires& tier : Tables::TbLeaderboardRewardTires.DataList())
    if (tier.Mode == mode && tier.StartRank <= rank && (rank <= tier.EndRank || tier.EndRank <= 0))
      return tier.FeatureRewards;
  return {};
}
}  // namespace

LeaderboardSeasonState ToLeaderboardSeasonState(std::string text) {
  std::ranges::transform(text, text.begin(),
                         [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
  return text == LeaderboardState::ACTIVE ? Active : text == LeaderboardState::SETTLING ? Settling : Ended;
}

// ---- Keeping up with the server

Task<> LeaderboardData::InitLeaderboardData() {
  co_await ForceRefreshConfigAsync();
  MonitorSeasonBoundariesAsync();
}
Task<bool> LeaderboardData::RecalculateDate() {
  std::string today = Util::DateUtils::GetFormattedDate();
  if (configRefreshDate == today) co_return false;
  configRefreshDate = today;
  co_await ForceRefreshConfigAsync();
  co_return true;
}
Task<bool> LeaderboardData::RefreshServerConfig() {
  try {
    co_return co_await serverConfig.InitConfig();
  } catch (const std::exception& e) {
    Log::Error("刷新排行榜服务器配置失败: {}", e.what());
  }
  co_return false;
}
// Without an answer the seasons stay as they were, so the monitor still finds their end passed and asks again.
Task<> LeaderboardData::ForceRefreshConfigAsync() {
  if (!co_await RefreshServerConfig()) co_return;
  InitializeLeaderboardsFromConfig();
  RefreshLeaderboardStates();
}
bool LeaderboardData::ShouldRefreshConfigOnUIOpen() const {
  constexpr int64_t Longest = 300;
  return GetServerNowUtcSeconds() - serverConfig.GetLeaderboardConfigLastUpdateUtc() > Longest;
}

Task<> LeaderboardData::MonitorSeasonBoundariesAsync() {
  monitor.Cancel();
  co_await CancelWith(&monitor);
  while (true) {
    const bool isUnheard = CurrentLeaderboards.empty() && Cloud.IsEnabled();
    if (isUnheard || IsBoundaryPassed()) co_await ForceRefreshConfigAsync();
    co_await Delay(GetCheckInterval());
  }
}
bool LeaderboardData::IsBoundaryPassed() const {
  return std::ranges::any_of(CurrentLeaderboards, [](const auto& entry) {
    const int64_t boundary = NextBoundary(entry.second);
    return boundary != 0 && GetServerNowUtcSeconds() >= boundary;
  });
}
double LeaderboardData::GetCheckInterval() const {
  int64_t nearest = INT64_MAX;  // seconds
  for (auto& [mode, season] : CurrentLeaderboards)
    if (const int64_t left = NextBoundary(season) - GetServerNowUtcSeconds(); left > 0)
      nearest = std::min(nearest, left);
  return nearest <= 60 ? 5 : nearest <= 300 ? 15 : nearest <= 1800 ? 30 : 60;
}
void LeaderboardData::Clear() {
  Dispose();
  GameDataBase::Clear();
}

void LeaderboardData::InitializeLeaderboardsFromConfig() {
  for (const std::string& mode : GameMode::AllModes) {
    const ServerConfig::LeaderboardConfig* config = serverConfig.GetLeaderboardConfig(mode);
    if (!config) continue;
    LeaderboardRuntimeInfo& season = CurrentLeaderboards[mode];
    if (season.seasonId != config->currentSeason) {
      // Progress from before the server's first answer belongs to the running season.
      if (season.seasonId > 0) MigrateSeasonData(mode, season.seasonId);
      season.bestRank = 0;
      season.bestScore = 0;
    }
    season.mode = mode;
    season.seasonId = config->currentSeason;
    season.serverState = config->currentState;
    season.seasonEndUtc = config->seasonEndUtc - config->settlementDurationSeconds;
    season.settlementEndUtc = config->seasonEndUtc;
  }
}
void LeaderboardData::RefreshLeaderboardStates() {
  for (auto& [mode, season] : CurrentLeaderboards)
    season.state = EvaluateLeaderboardState(season, GetServerNowUtcSeconds());
  SaveData();
}
void LeaderboardData::MigrateSeasonData(const std::string& mode, int oldSeasonId) {
  if (oldSeasonId > 0 && !GetHistoricalSeasonData(mode, oldSeasonId))
    HistoricalSeasons[HistoryKey(mode, oldSeasonId)] = {oldSeasonId, mode};
  ClearCurrentSeasonDataInStageData(mode);
  SaveData();
}
void LeaderboardData::ClearCurrentSeasonDataInStageData(const std::string& mode) { Stages().ClearSeasonData(mode); }

// ---- The running season

LeaderboardSeasonState LeaderboardData::GetLeaderboardState(const std::string& mode) const {
  const LeaderboardRuntimeInfo* season = CurrentLeaderboards.Find(mode);
  return season ? EvaluateLeaderboardState(*season, GetServerNowUtcSeconds()) : Ended;
}

bool LeaderboardData::CheckSubmitRateLimit(const std::string& mode, int rateLimitSeconds) const {
  const LeaderboardRuntimeInfo* season = CurrentLeaderboards.Find(mode);
  const int64_t since = season ? GetServerNowUtcSeconds() - season->lastSubmitTimeUtc : 0;
  return !season || since >= rateLimitSeconds || since < 0;  // the clock was ahead then
}
void LeaderboardData::RecordSubmitTime(const std::string& mode) {
  LeaderboardRuntimeInfo* season = CurrentLeaderboards.Find(mode);
  if (!season) return;
  season->lastSubmitTimeUtc = GetServerNowUtcSeconds();
  SaveData();
}

void LeaderboardData::UpdateBestScore(const std::string& mode, int rank, int64_t score) {
  LeaderboardRuntimeInfo* season = CurrentLeaderboards.Find(mode);
  if (!season) return;
  const bool isBetterRank = rank >= 1 && (season->bestRank == 0 || rank < season->bestRank);
  const bool isBetterScore = score > season->bestScore;
  if (isBetterRank) season->bestRank = rank;
  if (isBetterScore) season->bestScore = score;
  if (isBetterRank || isBetterScore) SaveData();
}

// ---- Seasons that are over

// The history may lack it: the player was away, or played elsewhere.
bool LeaderboardData::HasPreviousSeasonReward(const std::string& mode) const {
  const int previous = GetCurrentSeasonId(mode) - 1;
  const HistoricalSeasonData* season = GetHistoricalSeasonData(mode, previous);
  return previous > 0 && !(season && season->isClaimReward);
}
void LeaderboardData::MarkHistoricalSeasonRewardClaimed(const std::string& mode, int seasonId) {
  HistoricalSeasons[HistoryKey(mode, seasonId)] = {seasonId, mode, true};
  SaveData();
}
Task<> LeaderboardData::CheckPrevLeaderboardReward(std::string mode) {
  if (!HasPreviousSeasonReward(mode)) co_return;
  if (!claiming[mode].expired()) co_return;  // the window was opened again before the answer
  const auto untilDone = std::make_shared<bool>();
  claiming[mode] = untilDone;
  const int season = GetCurrentSeasonId(mode) - 1;
  auto result = co_await Ranking.GetSeasonResult(mode, season);
  if (!result) co_return;  // the next opening of the window asks again
  const HistoricalSeasonData* history = GetHistoricalSeasonData(mode, season);
  const bool isOurClaim = result->claimed && history && history->isClaimAsked;
  if (!result->rank || (result->claimed && !isOurClaim)) co_return MarkHistoricalSeasonRewardClaimed(mode, season);
  const std::vector<Config::RewardBean> rewards = SeasonRewards(mode, *result->rank);
  if (rewards.empty()) {
    MarkHistoricalSeasonRewardClaimed(mode, season);
    co_return ShowQuickTip("没有可领取的赛季奖励");
  }
  if (!isOurClaim) {
    HistoricalSeasons[HistoryKey(mode, season)] = {.seasonId = season, .mode = mode, .isClaimAsked = true};
    SaveData();
    co_await GameSaveStore::UntilSaved();  // the server pays once: a killed game must know that it has asked
    auto claim = co_await Ranking.ClaimSeasonReward(mode, season);
    if (!claim || !claim->claimed) co_return ShowQuickTip("领取失败，请稍后重试");
  }
  const std::vector<ItemReward> granted =
      Purchases().TakeGift("season-" + HistoryKey(mode, season), AsRewards(rewards));
  MarkHistoricalSeasonRewardClaimed(mode, season);
  // Empty when another save has brought it along.
  if (!granted.empty())
    ShowRewardPanel(granted, FormatText(Localization::GetString("第{0}期 第{1}名 奖励"), season, *result->rank), true);
}

const HistoricalSeasonData* LeaderboardData::GetHistoricalSeasonData(const std::string& mode, int seasonId) const {
  return HistoricalSeasons.Find(HistoryKey(mode, seasonId));
}
std::vector<HistoricalSeasonData> LeaderboardData::GetHistoricalSeasonsByMode(const std::string& mode) const {
  std::vector<HistoricalSeasonData> seasons;
  for (auto& [key, season] : HistoricalSeasons)
    if (season.mode == mode) seasons.push_back(season);
  std::ranges::sort(seasons, std::greater(), &HistoricalSeasonData::seasonId);
  return seasons;
}
void LeaderboardData::CleanupOldHistoricalData(const std::string& mode, int keepRecentCount) {
  const std::vector<HistoricalSeasonData> seasons = GetHistoricalSeasonsByMode(mode);
  if (std::ssize(seasons) <= keepRecentCount) return;
  for (size_t i = static_cast<size_t>(std::max(0, keepRecentCount)); i < seasons.size(); i++)
    HistoricalSeasons.Erase(HistoryKey(mode, seasons[i].seasonId));
  SaveData();
}
