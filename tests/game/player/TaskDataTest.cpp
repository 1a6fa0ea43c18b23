#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "tests/game/player/SaveFixture.h"

using enum TaskConditionType;
using testing::ElementsAre;

namespace {
constexpr TimeSpan Day{TimeSpan::PerDay};

struct TaskDataTest : SaveFixture {
  TaskDataTest() {
    tables.Set(Tables::TbDailyTask,
               std::vector<Config::DailyTask>{{.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 3},
                                              {.TaskId = 2, .ConditionType = TotalGacha, .ConditionParam = 1},
                                              {.TaskId = 3, .ConditionType = GoldSpend, .ConditionParam = 10},
                                              {.TaskId = 4, .ConditionType = HatchEgg, .ConditionParam = 10}});
    tables.Set(Tables::TbWeeklyTask,
               std::vector<Config::WeeklyTask>{{.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 10},
                                               {.TaskId = 2, .ConditionType = TotalKill, .ConditionParam = 50}});
    tables.Set(Tables::TbAchievementTask,
               std::vector<Config::AchievementTask>{
                   {.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 5},
                   {.TaskId = 2, .ConditionType = TotalKill, .ConditionParam = 6, .PreTaskId = 1},
                   {.TaskId = 3, .ConditionType = TotalGacha, .ConditionParam = 1, .PreTaskId = 0}});
    tables.Set(Tables::TbTaskProgressReward,
               std::vector<Config::TaskProgressReward>{{.Id = 1, .Progress = 0.5f, .TaskType = TaskType::Daily},
                                                       {.Id = 2, .Progress = 1, .TaskType = TaskType::Daily},
                                                       {.Id = 3, .Progress = 0.5f, .TaskType = TaskType::Weekly}});
    tables.Set(Tables::TbGameConfig, std::vector<Config::GameConfig>{{.WeeklyMaxExp = 100, .DailyMaxExp = 100}});
    tables.Set(Tables::TbItemBaseInfo, std::vector<Config::ItemBaseInfo>{{.Id = 35}, {.Id = 36}});
    tables.Set(Tables::TbResMap, std::vector<Config::ResMap>{{.ResType = ResType::ExpDaily, .Id = 35},
                                                             {.ResType = ResType::ExpWeekly, .Id = 36}});
  }
  static TaskData& Tasks() { return Profile().taskData; }
  static void Count(TaskConditionType condition, int value) { Profile().progressData.AddData(condition, value); }
  static int Progress(TaskConditionType condition) { return Tasks().dailyTaskStatus.Find(condition)->CurrentProgress; }
  static void Pass(int days) { Calendar::Skip({days * Day.ticks}); }
};
}  // namespace

TEST_F(TaskDataTest, ProgressStopsAtTheGoalAndTheRewardIsDueOnce) {
  Count(TotalKill, 1);
  EXPECT_FALSE(Tasks().CollectDailyTaskReward(TotalKill));
  Count(TotalKill, 5);
  EXPECT_EQ(Progress(TotalKill), 3);
  EXPECT_THAT(Tasks().GetAllCanCollectDailyTaskList(), ElementsAre(1));
  Tasks().CollectDailyTaskRewards({1, 2});
  EXPECT_TRUE(Tasks().GetAllCanCollectDailyTaskList().empty());
  EXPECT_FALSE(Tasks().CollectDailyTaskReward(TotalKill));
  Count(TotalKill, 5);
  EXPECT_TRUE(Tasks().GetAllCanCollectDailyTaskList().empty());
  Count(TotalGacha, 1);
  EXPECT_TRUE(Tasks().CollectDailyTaskReward(TotalGacha)) << "it was in the list before it was finished";
}

TEST_F(TaskDataTest, ReadyTasksComeFirstAndCollectedOnesLast) {
  Count(TotalKill, 3);
  Tasks().CollectDailyTaskReward(TotalKill);
  Count(GoldSpend, 2);
  Count(HatchEgg, 6);
  Count(TotalGacha, 1);
  EXPECT_THAT(Tasks().GetDisplayDailyTaskList(), ElementsAre(2, 4, 3, 1));
}

TEST_F(TaskDataTest, ADayEndsDailyTasksAndAWeekWeeklyOnes) {
  Count(TotalKill, 10);
  Profile().resData.AddRes(ResType::ExpDaily, 50);
  Profile().resData.AddRes(ResType::ExpWeekly, 50);
  Tasks().CollectDailyProgressChests(Tasks().GetCollectableDailyChestList());
  Pass(1);  // a Saturday
  EXPECT_THAT(Tasks().GetAllCanCollectDailyTaskList(), ElementsAre(1)) << "yesterday's list stays until it is checked";
  Count(TotalKill, 1);
  Tasks().GetDisplayDailyTaskList();
  EXPECT_EQ(Progress(TotalKill), 1);
  EXPECT_TRUE(Tasks().dailyTaskCollectChest.empty());
  EXPECT_EQ(Profile().resData.GetRes(ResType::ExpDaily), 0);
  EXPECT_THAT(Tasks().GetAllCanCollectWeeklyTaskList(), ElementsAre(1));
  EXPECT_TRUE(Tasks().CollectWeeklyTaskReward(1));
  EXPECT_FALSE(Tasks().CollectWeeklyTaskReward(1));
  EXPECT_THAT(Tasks().GetCollectableWeeklyChestList(), ElementsAre(3));
  Tasks().CollectWeeklyProgressChests({3});
  Pass(2);  // Monday
  Count(TotalKill, 1);
  EXPECT_EQ(Tasks().GetWeeklyTaskStatus(2)->CurrentProgress, 1);
  EXPECT_TRUE(Tasks().GetAllCanCollectWeeklyTaskList().empty());
  EXPECT_EQ(Profile().resData.GetRes(ResType::ExpWeekly), 0);
  Profile().resData.AddRes(ResType::ExpWeekly, 50);
  EXPECT_THAT(Tasks().GetCollectableWeeklyChestList(), ElementsAre(3));
}

TEST_F(TaskDataTest, PlayingPastMidnightCountsAsALoginOfTheNewDay) {
  tables.Set(Tables::TbDailyTask,
             std::vector<Config::DailyTask>{{.TaskId = 1, .ConditionType = LoginTimes, .ConditionParam = 1}});
  for (int day = 1; day <= 2; day++) {
    Tasks();
    RunFrames(60 * 63);  // the date is checked every minute
    Tasks().GetDisplayDailyTaskList();
    EXPECT_TRUE(Tasks().CollectDailyTaskReward(LoginTimes)) << "day " << day;
    Pass(1);
  }
}

TEST_F(TaskDataTest, ChestsOfTheBar) {
  EXPECT_FALSE(Tasks().CanCollectAny());
  Profile().resData.AddRes(ResType::ExpDaily, 50);
  EXPECT_TRUE(Tasks().CanCollectAny());
  EXPECT_THAT(Tasks().GetCollectableDailyChestList(), ElementsAre(1));
  Tasks().CollectDailyProgressChest(1);
  EXPECT_FALSE(Tasks().CanCollectAny());
  Profile().resData.AddRes(ResType::ExpDaily, 50);
  EXPECT_THAT(Tasks().GetCollectableDailyChestList(), ElementsAre(2));
}

TEST_F(TaskDataTest, AnAchievementShowsWhenTheOneBeforeItWasTaken) {
  EXPECT_THAT(Tasks().GetDisplayAchievementList(), ElementsAre(1, 3));
  Tasks().achievementTaskStatus[2] = {.taskId = 2, .isFinished = true};
  EXPECT_FALSE(Tasks().CanCollectAchievement());  // it is not shown yet
  Count(TotalGacha, 1);
  Count(TotalKill, 9);
  EXPECT_THAT(Tasks().GetDisplayAchievementList(), ElementsAre(1, 3));
  EXPECT_TRUE(Tasks().CanCollectAchievement());
  Tasks().CollectAchievementTask(1);
  EXPECT_THAT(Tasks().GetDisplayAchievementList(), ElementsAre(2, 3));
  Pass(30);
  Tasks().InitTaskData();
  EXPECT_THAT(Tasks().GetDisplayAchievementList(), ElementsAre(2, 3));
}

TEST_F(TaskDataTest, WeeklyProgressIsKeptThoughItFinishesNothing) {
  Tasks();
  Save();
  Tasks().UpdateWeeklyTaskProgress(TotalKill, 4);
  Save();
  Kill();
  Start();
  EXPECT_EQ(Tasks().GetWeeklyTaskStatus(2)->CurrentProgress, 4);
}

TEST_F(TaskDataTest, TasksThatTheTablesLostAskForNothing) {
  for (int lost : {77, 78}) {
    Tasks().achievementTaskStatus[lost] = {.taskId = lost, .isFinished = true};
    Tasks().weeklyTaskStatus[lost].isFinished = true;
  }
  Tasks().dailyTaskStatus[TotalKill].taskId = 77;
  Count(TotalKill, 4);
  EXPECT_FALSE(Tasks().CanCollectAny());
  EXPECT_THAT(Tasks().GetDisplayAchievementList(), ElementsAre(1, 3));
}

TEST_F(TaskDataTest, AGoalThatAnUpdateHasLoweredIsReachedAtOnce) {
  Count(GoldSpend, 6);
  Count(TotalKill, 6);
  Save();
  Quit();
  tables.Set(Tables::TbDailyTask,
             std::vector<Config::DailyTask>{{.TaskId = 3, .ConditionType = GoldSpend, .ConditionParam = 5}});
  tables.Set(Tables::TbWeeklyTask,
             std::vector<Config::WeeklyTask>{{.TaskId = 1, .ConditionType = TotalKill, .ConditionParam = 5}});
  Start();
  EXPECT_THAT(Tasks().GetAllCanCollectDailyTaskList(), ElementsAre(3));
  EXPECT_THAT(Tasks().GetAllCanCollectWeeklyTaskList(), ElementsAre(1));
}

TEST_F(TaskDataTest, TheTasksOfAnUpdateCountAtOnce) {
  Count(TotalKill, 6);
  Save();
  Quit();
  tables.Set(Tables::TbDailyTask,
             std::vector<Config::DailyTask>{{.TaskId = 7, .ConditionType = TotalKill, .ConditionParam = 3},
                                            {.TaskId = 8, .ConditionType = Recycle, .ConditionParam = 1}});
  tables.Set(Tables::TbWeeklyTask,
             std::vector<Config::WeeklyTask>{{.TaskId = 9, .ConditionType = Recycle, .ConditionParam = 1}});
  tables.Set(Tables::TbAchievementTask,
             std::vector<Config::AchievementTask>{{.TaskId = 9, .ConditionType = TotalKill, .ConditionParam = 6}});
  Start();
  EXPECT_TRUE(Tasks().CanCollectAchievement());
  Count(Recycle, 1);
  EXPECT_THAT(Tasks().GetAllCanCollectWeeklyTaskList(), ElementsAre(9));
  EXPECT_THAT(Tasks().GetAllCanCollectDailyTaskList(), ElementsAre(7, 8));
  Tasks().CollectDailyTaskRewards({7, 8});
  EXPECT_TRUE(Tasks().GetAllCanCollectDailyTaskList().empty()) << "a reward could be taken again and again";
}
