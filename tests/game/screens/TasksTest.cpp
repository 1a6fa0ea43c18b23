#include "ScreenFixture.h"
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"

namespace {
const std::string Panel = "UITaskPanel/PanelGrp/",
                  Daily = Panel + "m_goDailyGrp/Scroll View/Viewport/m_itemContentDaily/",
                  Weekly = Panel + "m_goWeeklyGrp/Scroll View/Viewport/m_itemContentWeekly/",
                  Goals = Panel + "m_goAchievementGrp/Scroll View/Viewport/m_itemContentAchievement/",
                  Chests = Panel + "m_goProgress/m_itemChestContent/";

struct TasksTest : ScreenFixture {
  TasksTest() { StartUp(); }
  static bool Shows(const std::string& path) { return At(path).IsActiveInTree(); }
  static std::string Text(const std::string& path) { return At(path).Get<Label>()->Text(); }
  static int Glow() { return Wallet().GetRes(ResType::ExpDaily); }
  static void Finish(TaskConditionType condition) {
    for (const Config::DailyTask& row : Tables::TbDailyTask.DataList())
      if (row.ConditionType == condition) Profile().progressData.AddData(condition, row.ConditionParam);
  }
};
}  // namespace

TEST_F(TasksTest, OneTapTakesAllThatIsReadyAndOnlyOnce) {
  for (TaskConditionType condition : {TaskConditionType::Recycle, TaskConditionType::StageTrapKill}) Finish(condition);
  Show("UITaskPanel");
  EXPECT_TRUE(Shows(Daily + "1/m_btnGet/m_goReady"));
  EXPECT_TRUE(Shows(Daily + "2/m_btnGet/m_goReady"));
  EXPECT_TRUE(Shows(Daily + "3/m_btnGet/m_goNotReady"));
  Button& take = *At(Daily + "2/m_btnGet").Get<Button>();
  take.Click();
  take.Click();
  Windows::Close("UITaskPanel");
  EXPECT_EQ(Glow(), 40);
  Save();
  Kill();
  Start();
  StartUp();
  EXPECT_EQ(Glow(), 40);
  Show("UITaskPanel");
  EXPECT_TRUE(Shows(Daily + "6/m_btnGet/m_goGot"));
  EXPECT_FALSE(Shows(Daily + "1/m_btnGet/m_goReady"));
}

TEST_F(TasksTest, AChestOpensAllThatAreReached) {
  Wallet().AddRes(ResType::ExpDaily, 45);
  Show("UITaskPanel");
  EXPECT_TRUE(Shows(Chests + "2/m_btnChestReady"));
  EXPECT_TRUE(Shows(Chests + "3/m_btnChestLocked"));
  EXPECT_EQ(Text(Chests + "3/m_textExpPoint"), "60");
  const int tokens = Wallet().GetRes(ResType::GotchaCoin), stones = Wallet().GetRes(ResType::WeaponUpgrade);
  Button& chest = *At(Chests + "2/m_btnChestReady").Get<Button>();
  chest.Click();
  chest.Click();
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), tokens + 30);
  EXPECT_GT(Wallet().GetRes(ResType::WeaponUpgrade), stones);
  EXPECT_TRUE(Shows(Chests + "1/m_goChestOpened"));
  EXPECT_TRUE(Shows(Chests + "2/m_goChestOpened"));
}

TEST_F(TasksTest, TheNextGoalOfAChainShowsWhenTheLastIsTaken) {
  Profile().progressData.AddData(TaskConditionType::TotalKill, 60);
  Show("UITaskPanel");
  Tap(Panel + "m_groupTaskToggle/m_itemTaskTypeAchievement/m_toggleTaskType");
  EXPECT_FALSE(Shows(Panel + "m_goProgress"));
  EXPECT_EQ(Text(Goals + "1/m_tmpProgressCount"), "60/50");
  const size_t goals = At(Goals + "1").Parent()->Children().size();
  Tap(Goals + "1/m_btnGet");
  Tap("UICollectRewards/m_btnMask");
  Seconds(0.3);
  EXPECT_EQ(Text(Goals + "1/m_tmpProgressCount"), "60/300");
  EXPECT_EQ(At(Goals + "1").Parent()->Children().size(), goals);
  EXPECT_FALSE(Shows(Panel + "m_groupTaskToggle/m_itemTaskTypeAchievement/m_goTip"));
}

TEST_F(TasksTest, ANewDayBeginsWithAnEmptyBar) {
  Wallet().AddRes(ResType::ExpDaily, 45);
  SetTime(2026, 8, 1, 12);
  Show("UITaskPanel");
  EXPECT_TRUE(Shows(Chests + "1/m_btnChestLocked"));
}

TEST_F(TasksTest, AWindowThatIsOpenAtMidnightShowsTheNewDay) {
  Profile().progressData.AddData(TaskConditionType::TotalKill, 200);
  Show("UITaskPanel");
  EXPECT_TRUE(Shows(Daily + "1/m_btnGet/m_goReady"));
  SetTime(2026, 8, 1, 12);
  Seconds(64);  // the date is checked every minute
  EXPECT_EQ(Text(Daily + "1/m_tmpProgressCount"), "0/150");
}

TEST_F(TasksTest, ATaskOfLastWeekIsNotLeftReady) {
  const Config::WeeklyTask& task = Tables::TbWeeklyTask.DataList().front();
  Profile().progressData.AddData(task.ConditionType, task.ConditionParam);
  Show("UITaskPanel");
  Tap(Panel + "m_groupTaskToggle/m_itemTaskTypeWeekly/m_toggleTaskType");
  EXPECT_TRUE(Shows(Weekly + "1/m_btnGet/m_goReady"));
  SetTime(2026, 8, 10, 12);
  Profile().progressData.AddData(TaskConditionType::TotalKill, 1);
  Tap(Weekly + "1/m_btnGet");
  Seconds(0.3);
  EXPECT_FALSE(Shows(Weekly + "1/m_btnGet/m_goReady"));
}
