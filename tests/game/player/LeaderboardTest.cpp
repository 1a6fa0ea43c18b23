#include "tests/game/player/ShopFixture.h"

using enum LeaderboardSeasonState;

namespace {
constexpr int64_t End = 1785556800;  // 1 August 2026, 04:00 UTC: a day after the fixture's now

struct LeaderboardTest : ShopFixture {
  static LeaderboardData& Seasons() { return Profile().leaderboardData; }
  static void ServerSays(const std::string& mode, int season, const std::string& state = "", int64_t end = End) {
    Seasons().serverConfig.Take({{{.mode = mode,
                                   .currentSeason = season,
                                   .seasonEndUtc = end,
                                   .settlementDurationSeconds = 3600,
                                   .currentState = state}}});
    Seasons().InitializeLeaderboardsFromConfig();
    Seasons().RefreshLeaderboardStates();
  }
  static void SetTime(int64_t utc) { Calendar::Set(DateTime::FromUnixSeconds(utc), {}); }
};
}  // namespace

TEST_F(LeaderboardTest, WithoutAServerNoSeasonRuns) {
  EXPECT_EQ(Seasons().GetLeaderboardState("endless"), Ended);
  EXPECT_EQ(Seasons().GetCurrentSeasonId("endless"), 0);
  EXPECT_FALSE(Seasons().HasPreviousSeasonReward("endless"));
  EXPECT_TRUE(Seasons().CheckSubmitRateLimit("endless", 2));
  Seasons().UpdateBestScore("endless", 1, 100);
  EXPECT_EQ(Seasons().GetBestScore("endless"), 0);
}

TEST_F(LeaderboardTest, TheServersStateWinsOverTheClock) {
  struct {
    int64_t now;
    const char* says;
    LeaderboardSeasonState state;
  } cases[] = {{End - 3601, "", Active}, {End - 3600, "", Settling}, {End, "", Ended},
               {End, "ACTIVE", Active},  {0, "settling", Settling},  {0, "closed", Ended}};
  for (auto& [now, says, state] : cases) {
    SetTime(now);
    ServerSays("tower", 3, says);
    EXPECT_EQ(Seasons().GetLeaderboardState("tower"), state) << says << now;
    EXPECT_EQ(Seasons().CanSubmitScore("tower"), state == Active);
  }
}

TEST_F(LeaderboardTest, ResultsAreRateLimitedUnlessTheClockWasAhead) {
  ServerSays("tower", 3);
  SetTime(End - 9000);
  Seasons().RecordSubmitTime("tower");
  for (const auto& [later, isLetThrough] : std::map<int, bool>{{-3600, true}, {1, false}, {2, true}}) {
    SetTime(End - 9000 + later);
    EXPECT_EQ(Seasons().CheckSubmitRateLimit("tower", 2), isLetThrough) << later;
  }
}

TEST_F(LeaderboardTest, TheFirstAnswerOfTheServerKeepsAllResults) {
  StageData& stages = Profile().stageData;
  stages.endlessStageStatusV2[4].isFinish = true;
  stages.maxTowerEndlessFinishWaveV2 = 12;
  ServerSays("endless", 3);
  ServerSays("tower", 3);
  EXPECT_EQ(stages.endlessStageStatusV2.size(), 1u);
  EXPECT_EQ(stages.maxTowerEndlessFinishWaveV2, 12);
}

TEST_F(LeaderboardTest, ANewSeasonClearsTheOldOnesResultsOnly) {
  ServerSays("endless", 3);
  ServerSays("tower", 3);
  StageData& stages = Profile().stageData;
  stages.endlessStageStatusV2[4].isFinish = true;
  stages.maxTowerEndlessFinishWaveV2 = 12;
  stages.bestTowerEndlessTimeV2 = 60;
  Seasons().UpdateBestScore("endless", 0, 500);
  Seasons().UpdateBestScore("endless", 7, 400);
  Seasons().UpdateBestScore("endless", 9, 300);
  EXPECT_EQ(Seasons().GetBestRank("endless"), 7);
  EXPECT_EQ(Seasons().GetBestScore("endless"), 500);

  ServerSays("endless", 3);
  EXPECT_EQ(stages.endlessStageStatusV2.size(), 1u);
  ServerSays("endless", 4);
  EXPECT_TRUE(stages.endlessStageStatusV2.empty());
  EXPECT_EQ(stages.maxTowerEndlessFinishWaveV2, 12);
  EXPECT_EQ(Seasons().GetBestScore("endless"), 0);
  EXPECT_EQ(Seasons().GetBestRank("endless"), 0);
  ServerSays("tower", 4);
  EXPECT_EQ(stages.maxTowerEndlessFinishWaveV2, 0);
  EXPECT_EQ(stages.bestTowerEndlessTimeV2, 0);
  Quit();
  Start();
  ASSERT_TRUE(Seasons().GetHistoricalSeasonData("endless", 3));
  EXPECT_TRUE(Seasons().HasPreviousSeasonReward("endless"));
  Seasons().MarkHistoricalSeasonRewardClaimed("endless", 3);
  EXPECT_FALSE(Seasons().HasPreviousSeasonReward("endless"));
}

TEST_F(LeaderboardTest, OnlyTheLastSeasonCanStillPay) {
  ServerSays("endless", 3);
  ServerSays("endless", 5);
  EXPECT_TRUE(Seasons().HasPreviousSeasonReward("endless"));
  Seasons().MarkHistoricalSeasonRewardClaimed("endless", 4);
  EXPECT_FALSE(Seasons().HasPreviousSeasonReward("endless"));
}

TEST_F(LeaderboardTest, SeasonsAreCheckedMoreOftenWhenAnEndIsNear) {
  for (auto [left, interval] : {std::pair{45, 5}, {200, 15}, {1000, 30}, {2000, 60}, {-5, 60}}) {
    SetTime(End - 3600 - 5000);
    ServerSays("endless", 1);
    SetTime(End - 3600 - left);
    EXPECT_EQ(Seasons().GetCheckInterval(), interval) << left;
  }
}

TEST_F(LeaderboardTest, AfterASeasonTheServerIsAskedUntilItNamesTheNextOne) {
  SetTime(End - 30);
  ServerSays("endless", 1);
  SetTime(End);
  static int requests;
  requests = 0;
  const auto real = Ranking.GetConfig.Get();
  Ranking.GetConfig.Set([]() -> Task<std::optional<ServerConfig::LeaderboardServerConfig>> {
    if (++requests == 1) co_return std::nullopt;
    const int season = requests == 2 ? 1 : 2;  // at first its clock is behind
    co_return ServerConfig::LeaderboardServerConfig{
        {{.mode = "endless", .currentSeason = season, .seasonEndUtc = season * End}}};
  });
  for (int i = 0; i < 3000; i++) FrameLoop::Run(0.1);
  Ranking.GetConfig.Set(real);
  EXPECT_EQ(requests, 3);
  EXPECT_EQ(Seasons().GetCurrentSeasonId("endless"), 2);
}

TEST_F(LeaderboardTest, PastSeasonsAreListedFromTheNewestOn) {
  for (int season : {2, 10, 1}) Seasons().MarkHistoricalSeasonRewardClaimed("tower", season);
  Seasons().MarkHistoricalSeasonRewardClaimed("endless", 1);
  auto left = Seasons().GetHistoricalSeasonsByMode("tower");
  ASSERT_EQ(left.size(), 3u);
  EXPECT_EQ(left[0].seasonId, 10);
  EXPECT_EQ(left[2].seasonId, 1);
  Seasons().CleanupOldHistoricalData("tower", 2);
  left = Seasons().GetHistoricalSeasonsByMode("tower");
  ASSERT_EQ(left.size(), 2u);
  EXPECT_EQ(left[1].seasonId, 2);
  EXPECT_TRUE(Seasons().GetHistoricalSeasonData("endless", 1));
}
