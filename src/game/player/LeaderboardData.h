#pragma once
// The player's view of the leaderboard seasons of the endless and the tower mode. A season takes results (Active), is
// counted (Settling), and is over. The server says when; a mode that it has never named reads Ended, in season 0.
//
// When a mode's next season begins, the player's floors or waves of the old one are cleared, with the rewards that were
// not taken. Progress from before the first known season stays.
#include <map>
#include <memory>

#include "base/Contains.h"
#include "base/Task.h"
#include "game/player/ServerConfig.h"
#include "game/save/GameDataBase.h"

ENUM(LeaderboardSeasonState, Active = 0, Settling = 1, Ended = 2)

// The same as the server writes them. Anything else that it writes reads Ended.
namespace LeaderboardState {
inline const std::string ACTIVE = "active", SETTLING = "settling", ENDED = "ended";
inline const std::string AllStates[] = {ACTIVE, SETTLING, ENDED};
inline bool IsValidState(std::string_view text) { return Contains(AllStates, text); }
inline bool CanSubmitScore(std::string_view text) { return text == ACTIVE; }
inline bool CanClaimReward(std::string_view text) { return text == ENDED; }
}  // namespace LeaderboardState
LeaderboardSeasonState ToLeaderboardSeasonState(std::string text);
inline const std::string& ToString(LeaderboardSeasonState state) {
  using enum LeaderboardSeasonState;
  return state == Active     ? LeaderboardState::ACTIVE
         : state == Settling ? LeaderboardState::SETTLING
                             : LeaderboardState::ENDED;
}

// The running season of one mode. Times are Unix seconds.
struct LeaderboardRuntimeInfo {
  std::string mode;  // "endless" or "tower"
  int seasonId = 0;
  LeaderboardSeasonState state = LeaderboardSeasonState::Active;
  std::string serverState;   // as the server said it
  int64_t seasonEndUtc = 0;  // the settlement begins; in ServerConfig the same name means its end
  int64_t settlementEndUtc = 0;
  int bestRank = 0;  // 0 for none
  int64_t bestScore = 0;
  int64_t lastSubmitTimeUtc = 0;
  RECORD_DECLARE()
};

struct HistoricalSeasonData {
  int seasonId = 0;
  std::string mode;
  bool isClaimReward = false;  // claimed, or found not due
  bool isClaimAsked = false;   // the server may have taken the claim, though its answer got lost

  static constexpr SavedAs Saved[] = {{"isClaimAsked", "isClaimAsked", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()
};

class LeaderboardData : public GameDataBase {
 public:
  OrderedMap<std::string, LeaderboardRuntimeInfo> CurrentLeaderboards;  // by mode
  OrderedMap<std::string, HistoricalSeasonData> HistoricalSeasons;      // by mode and season: endless_3
  std::string configRefreshDate;                                        // yyyy-MM-dd

  Task<> InitLeaderboardData();
  Task<bool> RecalculateDate();      // once a day; true when it asked the server anew
  Task<bool> RefreshServerConfig();  // asks the server; false without an answer
  Task<> ForceRefreshConfigAsync();  // and applies what it says
  bool ShouldRefreshConfig(const std::string& mode) const {
    return GetLeaderboardState(mode) == LeaderboardSeasonState::Ended;
  }
  bool ShouldRefreshConfigOnUIOpen() const;  // the last answer is missing or old
  void Dispose() { monitor.Cancel(); }       // no longer follows the seasons
  void Clear() override;

  LeaderboardSeasonState GetLeaderboardState(const std::string& mode) const;
  int GetCurrentSeasonId(const std::string& mode) const { return CurrentLeaderboards.Get(mode).seasonId; }
  // The season whose floors and rewards stand in the design tables: they are the same in all seasons.
  static int GetStageConfigSeasonId(std::string_view) { return 0; }

  // ---- Results of the running season
  bool CanSubmitScore(const std::string& mode) const {
    return GetLeaderboardState(mode) == LeaderboardSeasonState::Active;
  }
  static bool CanSubmitScoreByState(std::string_view state) { return LeaderboardState::CanSubmitScore(state); }
  bool CheckSubmitRateLimit(const std::string& mode, int rateLimitSeconds) const;  // false: too soon after the last
  void RecordSubmitTime(const std::string& mode);
  void UpdateBestScore(const std::string& mode, int rank, int64_t score);  // rank 0: not known
  int GetBestRank(const std::string& mode) const { return CurrentLeaderboards.Get(mode).bestRank; }
  int64_t GetBestScore(const std::string& mode) const { return CurrentLeaderboards.Get(mode).bestScore; }

  // ---- Seasons that are over
  bool HasPreviousSeasonReward(const std::string& mode) const;  // or may have one: the server was not asked yet
  // For the entry window of the mode: claims, gives and shows what the last season has earned.
  Task<> CheckPrevLeaderboardReward(std::string mode);
  void MarkHistoricalSeasonRewardClaimed(const std::string& mode, int seasonId);
  const HistoricalSeasonData* GetHistoricalSeasonData(const std::string& mode, int seasonId) const;
  std::vector<HistoricalSeasonData> GetHistoricalSeasonsByMode(const std::string& mode) const;  // the newest first
  void CleanupOldHistoricalData(const std::string& mode, int keepRecentCount);                  // keeps the newest
  void MigrateSeasonData(const std::string& mode, int oldSeasonId);
  void ClearCurrentSeasonDataInStageData(const std::string& mode);  // the player's floors or waves

  // Apply the server's last answer.
  void InitializeLeaderboardsFromConfig();
  void RefreshLeaderboardStates();
  double GetCheckInterval() const;  // seconds until the seasons are checked again

  ServerConfig serverConfig;

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  Task<> MonitorSeasonBoundariesAsync();
  bool IsBoundaryPassed() const;

  Cancellation monitor;
  std::map<std::string, std::weak_ptr<bool>> claiming;  // by mode: expires when its claims are done
};

LeaderboardData& Leaderboards();  // of the current profile
