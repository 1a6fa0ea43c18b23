// The counters of the player's actions and of the days of play.
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/SaveFixture.h"

using enum TaskConditionType;

namespace {
struct ProgressTest : SaveFixture {
  ProgressTest() {
    tables.Set(Tables::TbDailyTask,
               std::vector<Config::DailyTask>{{.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 100}});
    tables.Set(Tables::TbAchievementTask,
               std::vector<Config::AchievementTask>{{.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 5}});
    tables.Set(Tables::TbGameConfig, std::vector<Config::GameConfig>{{.ShareRewardLimit = 1}});
  }
  static GameProgressData& Progress() { return Profile().progressData; }
  static int Kills() { return Progress().GetData(TotalKill); }
  static int DailyKills() { return Profile().taskData.dailyTaskStatus.Find(TotalKill)->CurrentProgress; }
  static void WaitSeconds(int seconds) { RunFrames(seconds * 60); }
};
}  // namespace

TEST_F(ProgressTest, CountersOfABattleAreAddedWhenItIsLeft) {
  Progress().AddTempData(TotalKill, 7);  // no battle: nothing
  Progress().AddData(TotalKill, 1);
  Progress().BeginTempCollect();
  Progress().AddTempData(TotalKill, 2);
  Progress().BeginTempCollect();  // still the same one
  Progress().AddTempData(TotalKill, 3);
  Progress().RecordNoActionTaken(NoDeath);
  EXPECT_FALSE(Progress().IsNoActionTaskCompleted(NoDeath));
  EXPECT_TRUE(Progress().IsNoActionTaskCompleted(NoTowerBreak));
  EXPECT_FALSE(Progress().IsRequirementTaskCompleted(RequireMeleeWeapon));
  EXPECT_EQ(Kills(), 1);
  EXPECT_EQ(DailyKills(), 1);
  for (int i = 0; i < 2; i++) {  // leaving twice counts once
    Progress().EndTempCollect();
    EXPECT_EQ(Kills(), 6);
    EXPECT_EQ(DailyKills(), 6);
    EXPECT_TRUE(Profile().taskData.CanCollectAchievement());
    EXPECT_TRUE(Progress().IsNoActionTaskCompleted(NoDeath));
  }
}

TEST_F(ProgressTest, ABestValueOnlyRises) {
  for (auto [value, best] : {std::pair(4, 4), {2, 4}, {6, 6}}) {
    Progress().SetMaxData(TotalKill, value);
    EXPECT_EQ(Kills(), best);
    EXPECT_EQ(DailyKills(), best);
  }
}

TEST_F(ProgressTest, ACounterStopsAtItsEnd) {
  for (int i = 0; i < 2; i++) Progress().AddData(GoldSpend, 2'000'000'000);
  EXPECT_EQ(Progress().GetData(GoldSpend), std::numeric_limits<int>::max());
}

TEST_F(ProgressTest, DaysAndStartsAreCountedTwoSecondsLater) {
  auto logins = [] { return std::pair(Progress().GetData(LoginDay), Progress().GetData(LoginTimes)); };
  BaseData* base = &Profile().baseData;
  EXPECT_EQ(base->installDay, "2026-07-31");
  WaitSeconds(1);
  EXPECT_EQ(logins(), std::pair(0, 0));
  WaitSeconds(2);
  EXPECT_EQ(logins(), std::pair(1, 1));
  Quit();

  Start();
  base = &Profile().baseData;
  WaitSeconds(3);
  EXPECT_EQ(logins(), std::pair(1, 2));
  base->SetSideBarReward(true);
  base->SetShortcutReward(true);
  base->SuccessShareVideo();
  EXPECT_FALSE(base->CanShareReward());

  Calendar::Skip({TimeSpan::PerDay});  // while the game runs
  WaitSeconds(63);
  EXPECT_EQ(logins(), std::pair(2, 3));
  EXPECT_EQ(base->playDayCount, 2);
  EXPECT_EQ(base->installDay, "2026-07-31");
  EXPECT_FALSE(base->isGetSidebarReward);
  EXPECT_TRUE(base->IsGetShortcutReward);
  EXPECT_TRUE(base->CanShareReward());
}
