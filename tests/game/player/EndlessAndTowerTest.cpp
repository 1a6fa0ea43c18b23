#include "game/config/Endless.h"
#include "tests/game/player/SaveFixture.h"

namespace {
const Config::EndlessStageInfo Floor{
    .TimeConfig = {150, 210, 270}, .TotalTime = 335, .ProgressScore = 500, .TimeScore = 300, .SurvivalScore = 200};

struct EndlessAndTowerTest : SaveFixture {
  EndlessAndTowerTest() {
    std::vector<Config::EndlessStageInfo> floors(10, Floor);
    std::vector<Config::TowerEndlessWaveReward> rewards;
    for (int i = 0; i < 10; i++) {
      floors[i].Floor = i + 1;
      rewards.push_back({.Wave = i + 1, .RewardList = {{.ItemId = 100 + i + 1, .Count = 1}}});
    }
    tables.Set(Tables::TbEndlessStageInfo, floors);
    tables.Set(Tables::TbTowerEndlessWaveReward, rewards);
  }
  static StageData& Stages() { return Profile().stageData; }
};
}  // namespace

TEST_F(EndlessAndTowerTest, TheScoreCountsProgressTimeAndDeaths) {
  struct {
    float progress, seconds;
    int deaths;
    bool isFinish;
    int progressScore, timeScore, surviveScore;
  } runs[] = {{1, 30, 0, true, 500, 300, 200}, {1, 185, 1, true, 500, 150, 180}, {0.5f, 0, 0, false, 250, 0, 0},
              {1, 35, 2, true, 500, 300, 128}, {1, 400, 3, true, 500, 0, 69},    {1, 30, 10, true, 500, 300, 0},
              {0.005f, 0, 0, false, 2, 0, 0},  // 2.5
              {0.007f, 0, 0, false, 4, 0, 0},  // 3.5
              {7, 0, 0, false, 500, 0, 0}};
  for (auto& run : runs) {
    auto score = StageData::CalculateEndlessLevelScore(Floor, run.progress, run.seconds, run.deaths, run.isFinish);
    EXPECT_EQ(score.progressScore, run.progressScore) << run.progress;
    EXPECT_EQ(score.timeScore, run.timeScore) << run.seconds;
    EXPECT_EQ(score.surviveScore, run.surviveScore) << run.deaths;
  }
}

TEST_F(EndlessAndTowerTest, OnlyABetterRunIsKept) {
  Stages().FinishEndlessStage(1, false, 0, 0.5f, 2, false);
  EXPECT_FALSE(Stages().IsEndlessFinish(1));
  Stages().FinishEndlessStage(1, true, 185, 1, 1, false);
  Stages().FinishEndlessStage(1, true, 300, 1, 4, false);
  Stages().FinishEndlessStage(1, false, 0, 0.9f, 0, false);
  const EndlessStageStatus& best = *Stages().GetEndlessStageStatus(1);
  EXPECT_TRUE(best.isFinish);
  EXPECT_EQ(best.finishTime, 185);
  EXPECT_EQ(best.deadCount, 1);
  EXPECT_EQ(best.bestScore, 830);
}

TEST_F(EndlessAndTowerTest, ASeasonCountsItsFinishedFloorsAndAllScores) {
  EXPECT_FALSE(Stages().HasCurrentSeasonData("endless"));
  Stages().FinishEndlessStage(2, true, 30, 1, 0, false);
  Stages().FinishEndlessStage(3, false, 0, 0.5f, 2, false);
  const StageData::SeasonStats stats = Stages().GetEndlessSeasonStats();
  EXPECT_EQ(std::tuple(stats.highest, stats.score, stats.finishCount), std::tuple(2, 1250, 1));
  EXPECT_TRUE(Stages().HasCurrentSeasonData("endless"));
}

TEST_F(EndlessAndTowerTest, SpeedChestsCountTheFastestRunNotTheBestScore) {
  auto runQuick = [](int floor) { Stages().FinishEndlessStage(floor, true, 140, 1, 3, false); };
  auto runWell = [](int floor) { Stages().FinishEndlessStage(floor, true, 220, 1, 0, false); };
  runQuick(1), runWell(1);
  runWell(2), runQuick(2);
  for (int floor : {1, 2}) {
    EXPECT_EQ(Stages().GetEndlessStageStatus(floor)->finishTime, 140) << floor;
    EXPECT_EQ(Stages().GetEndlessStageStatus(floor)->deadCount, 0) << floor;  // of the best one
  }
  // In an older game the first speed chest was claimed, and the time of that run was lost later.
  Stages().endlessStageStatusV2[3] = {.isFinish = true, .finishTime = 220, .claimTaskList = {1, 1, 0, 0}};
  Stages().MatchTables();
  EXPECT_EQ(Stages().GetEndlessStageStatus(3)->finishTime, 150);
}

TEST_F(EndlessAndTowerTest, AFloorsRewardIsTakenOnce) {
  EXPECT_FALSE(Stages().ClaimEndlessStageTask(1, 2));
  Stages().FinishEndlessStage(1, true, 30, 1, 0, false);
  EXPECT_TRUE(Stages().ClaimEndlessStageTask(1, 2));
  EXPECT_FALSE(Stages().ClaimEndlessStageTask(1, 2));
  EXPECT_TRUE(Stages().ClaimEndlessStageTask(1, 3));
}

TEST_F(EndlessAndTowerTest, TheFloorToPlayNext) {
  EXPECT_EQ(Stages().GetDefaultEndlessLevel(), 1);
  for (auto [floor, isFinish, next] : {std::tuple(2, true, 3), {3, false, 3}, {3, true, 4}, {10, true, 10}}) {
    Stages().FinishEndlessStage(floor, isFinish, 30, isFinish ? 1 : 0.1f, 0, false);
    EXPECT_EQ(Stages().GetDefaultEndlessLevel(), next);
  }
}

TEST_F(EndlessAndTowerTest, TowerWavesAreRewardedOnce) {
  auto collect = [] {
    std::vector<int> items;
    for (const auto& reward : Stages().CollectEndlessTowerRewards()) items.push_back(reward.ItemId);
    return items;
  };
  EXPECT_TRUE(collect().empty());
  Stages().FinishTowerLevel(3, 100, false);
  EXPECT_EQ(collect(), (std::vector{101, 102, 103}));
  Stages().FinishTowerLevel(5, 600.4f, false);
  Stages().FinishTowerLevel(5, 10, false);
  Stages().FinishTowerLevel(4, 10, false);
  EXPECT_EQ(Stages().bestTowerEndlessTimeV2, 600.4f);
  EXPECT_EQ(Stages().bestTowerEndlessScoreV2, 50000 - 600);
  EXPECT_EQ(collect(), (std::vector{104, 105}));
  EXPECT_TRUE(collect().empty());
}
