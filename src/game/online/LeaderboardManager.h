#pragma once
// The leaderboards of the endless and the tower mode: submits results and reads rankings. While the online services are
// switched off it does neither.
//
// Names of other players are cut to a length that windows can show, and lose their markup.
#include <optional>

#include "game/common/Singleton.h"
#include "game/online/LeanCloudService.h"
#include "game/player/EquipSubmitData.h"
#include "game/player/ServerConfig.h"

// One row of a ranking. The first numbers are those of the endless mode, the next those of the tower.
struct LeaderboardEntry {
  int rank = 0;  // 0: not ranked
  std::string nickname, avatar;
  int64_t id = 0;                      // of the record behind the row
  OrderedMap<ItemType, int> skinData;  // what the player wore
  int maxLevel = 0;                    // the highest floor
  int finishWave = 0;                  // waves survived
  float totalTime = 0;                 // seconds
  int64_t bestScore = 0;
  static constexpr SavedAs Saved[] = {{"skinData", "skin_data"},
                                      {"maxLevel", "max_level"},
                                      {"finishWave", "finish_wave"},
                                      {"totalTime", "total_time"},
                                      {"bestScore", "best_score"}};
  RECORD(LeaderboardEntry, rank, nickname, avatar, id, skinData, maxLevel, finishWave, totalTime, bestScore)
};

// A row with the player's equipment and talents when the result was reached.
struct LeaderboardRecord {
  LeaderboardEntry entry;
  std::vector<EquipSubmitData> ParsedEquipData;
  std::vector<int> ParsedTalentData;
};

class LeaderboardManager : public Singleton<LeaderboardManager> {
 public:
  // False when the result should have reached the leaderboard and did not. Season 0 is the running one; times are
  // seconds.
  Task<bool> SubmitEndlessLevelResultAsync(int level, bool isCompleted, float finishTime, float progress, int deadCount,
                                           int progressScore, int timeScore, int surviveScore, int bestScore,
                                           int seasonId);
  Task<bool> SubmitTowerLevelResultAsync(int finishWave, float totalTime, int bestScore, int seasonId);

  // None when the server gives no answer. Modes are those of GameMode.
  Task<std::optional<std::vector<LeaderboardEntry>>> GetLeaderboardAsync(std::string mode, int startRank, int count,
                                                                         int seasonId);
  Task<std::optional<LeaderboardEntry>> GetMyRankAsync(std::string mode, int seasonId);  // rank 0 without a result
  Task<std::optional<LeaderboardRecord>> GetLeaderboardDetailAsync(std::string mode, int64_t id, int seasonId,
                                                                   std::optional<bool> ended = {});
  // What the player has reached in a season, and the claim of its reward.
  static Task<std::optional<SeasonResultResponse>> GetSeasonResultAsync(std::string mode, int seasonId);
  static Task<std::optional<SeasonResultResponse>> ClaimSeasonRewardAsync(std::string mode, int seasonId);
  // These change the seasons of the profile, see LeaderboardData.h.
  Task<> InitializeAsync();
  Task<> RefreshLeaderboardDataAsync();
  Task<bool> RecalculateLeaderboardDateAsync();  // once a day; true when it asked the server anew
  bool ManualMigrateSeasonData(const std::string& mode, int oldSeasonId);  // true when done

  // Nickname and avatar under which a result is submitted.
  Task<std::pair<std::string, std::string>> GetUserDisplayInfoAsync(LeanCloudUser user);
  // The name of the signed-in player; empty without one.
  Task<std::string> GetUserNicknameAsync();

 private:
  Task<bool> SubmitAsync(std::string mode, Json scoreData, int bestScore, int seasonId);
};
