#pragma once
// The leaderboards of the endless and the tower mode: hands in results and reads what others have reached. While the
// online services are switched off nothing is handed in, and there is nothing to read.
//
// What comes from others is cut to what a window can show: names are short and bring no markup.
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

// A row with what the player had on when the result was reached.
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
  Task<std::optional<LeaderboardRecord>> GetLeaderboardDetailAsync(std::string mode, int64_t id, int seasonId);

  // What the signed-in player is called; empty while nobody is.
  Task<std::string> GetUserNicknameAsync();

 private:
  Task<bool> SubmitAsync(std::string mode, Json scoreData, int bestScore, int seasonId);
};
