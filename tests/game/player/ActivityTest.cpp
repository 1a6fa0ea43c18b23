#include "game/common/GameEvents.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityRedDotManager.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"

using enum TaskConditionType;
using enum ActivityState;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr TimeSpan Hour{TimeSpan::PerHour};
constexpr int Stamp = 1000032, Token = 1000003;  // 10 of Sleepwalk's stamps become 3 wishing tokens

// The real tables. Season 12 runs from 27 July 2026, produces until 22 August and ends on 24 August, always at midnight
// in UTC+8.
struct ActivityTest : SaveFixture {
  ActivityTest() { ConfigSystem::Open(TableFolder); }

  static ActivityData& Activities() { return Profile().activityData; }
  static ResData& Wallet() { return Profile().resData; }
  static void SetTime(int month, int day, int hour = 0) {
    Calendar::Set(DateTime(2026, month, day, hour) + TimeSpan{-8 * Hour.ticks}, {8 * Hour.ticks});
  }
  static void WaitSecond() { RunFrames(70); }
  static std::vector<int> CanCollect(bool isDaily) {
    return Activities().GetAllCanCollectActivityTaskList("endless", isDaily);
  }
  static int Season(const std::string& mode = "endless") {
    const ActivityRuntimeInfo* info = Activities().GetCurrentRuntimeInfo(mode);
    return info ? info->activityId : 0;
  }
};
}  // namespace

TEST_F(ActivityTest, StatesFollowTheCalendarInEveryTimeZone) {
  struct {
    DateTime utc;
    ActivityState state;
    int season;
  } cases[] = {{DateTime(2026, 7, 26, 15, 59, 59), ClaimOnly, 11},
               {DateTime(2026, 7, 26, 16), Active, 12},
               {DateTime(2026, 8, 21, 15, 59, 59), Active, 12},
               {DateTime(2026, 8, 21, 16), ClaimOnly, 12},
               {DateTime(2026, 8, 23, 16), Active, 13},
               {DateTime(2035, 12, 20), Active, 134},
               {DateTime(2025, 9, 1), Upcoming, 0},
               {DateTime(2036, 6, 1), Ended, 0}};
  for (int zone : {8, 0, -7})
    for (auto& [utc, state, season] : cases) {
      Calendar::Set(utc, {zone * Hour.ticks});
      for (const char* mode : {"endless", "tower"}) {
        EXPECT_EQ(Activities().GetCurrentActivityStateFast(mode), state) << utc.ToText();
        EXPECT_EQ(Season(mode), season) << utc.ToText();
      }
      Quit();
      File::Delete(Path("GameSave.dat"));
      Start();
    }
  EXPECT_EQ(Activities().GetCurrentActivityStateFast("other"), Ended);
}

TEST_F(SaveFixture, PeriodsOfAListWaitForTheOneBefore) {
  const int64_t now = ActivityData::GetServerNowUtcSec();
  auto period = [&](int id, int64_t start, int64_t end) {
    return Config::ActivityInfo{
        .Mode = "sprint", .ActivityId = id, .StartTime = now + start, .ProduceEnd = now + end, .EndTime = now + end};
  };
  std::vector periods{period(3, 20, 30), period(1, -20, -10), period(2, -10, 20), period(4, 30, 40)};
  tables.Set(Tables::TbActivityInfo, periods);
  EXPECT_EQ(ActivityData::GetAllActivityStatesWithMutex("sprint"),
            (OrderedMap<int, ActivityState>{{1, Ended}, {2, Active}, {3, Ended}, {4, Ended}}));
  EXPECT_EQ(ActivityData::GetCurrentAvailableActivityId("sprint"), 2);
  EXPECT_TRUE(ActivityData::ValidateActivityConfig("sprint"));
  periods[0].StartTime--;
  tables.Set(Tables::TbActivityInfo, periods);
  EXPECT_FALSE(ActivityData::ValidateActivityConfig("sprint"));
}

TEST_F(ActivityTest, TheNextPeriodBeginsWhileTheGameRuns) {
  SetTime(8, 23, 23);
  Ref<ActivityRuntimeInfo> old = Activities().GetCurrentRuntimeInfo("endless");
  Wallet().AddRes(ResType::EndlessExchangeCoin, 255);
  int changes = 0;
  Subscription heard = OnActivityStateChange.Add([&] { changes++; });
  WaitSecond();
  EXPECT_EQ(changes, 0);
  Calendar::Skip(Hour);
  WaitSecond();
  WaitSecond();
  EXPECT_EQ(changes, 1);
  EXPECT_FALSE(old);
  EXPECT_EQ(Season(), 13);
  EXPECT_TRUE(Activities().IsActivityEnable("endless"));
  EXPECT_EQ(Activities().GetDisplayDailyTaskList("endless").size(), 3u);
  const int tokens = Wallet().GetRes(Token);
  Activities().CheckSettleRes("endless");
  EXPECT_EQ(Wallet().GetRes(Stamp), 0);
  EXPECT_EQ(Wallet().GetRes(Token), tokens + 75);
  Wallet().AddRes(ResType::EndlessExchangeCoin, 100);  // of the season that runs
  Activities().CheckSettleRes("endless");
  EXPECT_EQ(Wallet().GetRes(Stamp), 100);
}

TEST_F(ActivityTest, AClockBeyondAllSeasonsEndsThemOnlyUntilItIsRight) {
  Calendar::Set(DateTime(2126, 8, 1), {8 * Hour.ticks});
  EXPECT_EQ(Activities().GetCurrentActivityStateFast("endless"), Ended);
  SetTime(8, 1);
  WaitSecond();
  EXPECT_EQ(Activities().GetCurrentActivityStateFast("endless"), Active);
}

// Starts on these days in turn, opens the mode on those in July, and ends in the season in which the stamps were won.
TEST_F(ActivityTest, AWrongClockKeepsStampsAndClaimedRewards) {
  Wallet().AddRes(ResType::EndlessExchangeCoin, 100);
  EXPECT_TRUE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 10));
  EXPECT_TRUE(Activities().CollectActivityTaskRewards("endless", {11, 12}, false));
  EXPECT_TRUE(Activities().AddExchangeCount("endless", 1, 1));
  for (auto [month, day] : {std::pair{9, 1}, {7, 31}, {11, 1}, {7, 31}, {7, 1}, {7, 31}}) {
    Quit();
    SetTime(month, day);
    Start();
    if (month <= 7) Activities().CheckSettleRes("endless");
  }
  EXPECT_EQ(Season(), 12);
  EXPECT_EQ(Wallet().GetRes(Stamp), 100);
  EXPECT_EQ(Activities().GetExchangeCount("endless", 1), 1);
  EXPECT_FALSE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 10));
  EXPECT_THAT(CanCollect(false), IsEmpty());
}

TEST_F(ActivityTest, AClockThatIsPutRightWhileTheGameRunsBringsTheSeasonBack) {
  SetTime(9, 1);
  EXPECT_EQ(Season(), 13);
  SetTime(7, 31);
  WaitSecond();
  EXPECT_EQ(Season(), 12);
  EXPECT_TRUE(Activities().IsActivityEnable("endless"));
}

// The game ends at any moment between the end of a season and the payment of what was left of it.
TEST_F(ActivityTest, LeftoversArePaidOnceWhereverTheGameIsKilled) {
  Wallet().AddRes(ResType::EndlessExchangeCoin, 100);
  Save();
  const int tokens = Wallet().GetRes(Token);
  Quit();
  SetTime(9, 1);
  std::function<void()> steps[] = {[] { Profile(); }, [] { Profile(), Save(); },
                                   [] { Activities().CheckSettleRes("endless"); },
                                   [] { Activities().CheckSettleRes("endless"), Save(); }};
  for (auto& step : steps) {
    Start();
    step();
    Kill();
  }
  Start();
  Activities().CheckSettleRes("endless");
  EXPECT_EQ(Wallet().GetRes(Token), tokens + 30);
  EXPECT_EQ(Wallet().GetRes(Stamp), 0);
}

TEST_F(ActivityTest, TasksAreFinishedAtTheirGoalAndTakenOnce) {
  Activities().UpdateActivityTaskProgress(TotalKill, 100);
  EXPECT_THAT(CanCollect(true), IsEmpty());
  Activities().UpdateActivityTaskProgress(TotalKill, 150);
  EXPECT_EQ(Activities().GetActivityTaskStatus("endless", 3, true)->CurrentProgress, 200);
  Activities().UpdateActivityTaskProgress(EndlessStageClean, 1);
  EXPECT_THAT(CanCollect(true), ElementsAre(1, 3));
  EXPECT_TRUE(Activities().CollectActivityTaskRewards("endless", {2, 3, 99}, true));
  EXPECT_THAT(CanCollect(true), ElementsAre(1));
  EXPECT_THAT(Activities().GetDisplayDailyTaskList("endless"), ElementsAre(1, 2, 3));

  // The best floor counts, not the sum.
  EXPECT_TRUE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 8));
  EXPECT_FALSE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 7));
  EXPECT_FALSE(Activities().SetActivityTaskMaxProgress("endless", WheelTimes, 7));
  EXPECT_THAT(CanCollect(false), ElementsAre(11));
  EXPECT_THAT(Activities().GetDisplayActivityTaskList("endless", false), ElementsAre(11, 12, 13));  // 8 of 10, of 20
  EXPECT_TRUE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 10));
  EXPECT_THAT(CanCollect(false), ElementsAre(11, 12));

  SetTime(8, 23);  // nothing advances any more, what was reached can be taken
  Activities().UpdateActivityTaskProgress(AllStageClear, 1);
  EXPECT_FALSE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 20));
  EXPECT_TRUE(Activities().CollectActivityTaskReward("endless", EndlessStageClean, true));
  EXPECT_FALSE(Activities().CollectActivityTaskReward("endless", EndlessStageClean, true));
  EXPECT_THAT(CanCollect(true), IsEmpty());
}

TEST_F(ActivityTest, ATaskAddedDuringASeasonCountsWhatThePlayerHasReachedInIt) {
  EXPECT_TRUE(Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 12));
  Activities().GetCurrentRuntimeInfo("endless")->taskStatus.Erase(12);  // as a game without this task saved it
  Save();
  Quit();
  Start();
  EXPECT_THAT(CanCollect(false), ElementsAre(11, 12));
}

TEST_F(ActivityTest, TheFirstStartOfADayBringsNewDailyTasks) {
  Profile().progressData.AddData(TotalKill, 200);
  Profile().progressData.SetMaxData(EndlessStageClear, 5);
  Activities().GetCurrentRuntimeInfo("endless")->AddDailyDropResCount(7);
  EXPECT_THAT(CanCollect(true), ElementsAre(3));
  SetTime(8, 1);
  RunFrames(60 * 61);
  EXPECT_THAT(CanCollect(true), ElementsAre(3));
  for (int start = 0; start < 2; start++) {
    Quit();
    Start();
    EXPECT_EQ(CanCollect(true).size(), start);
    EXPECT_THAT(CanCollect(false), ElementsAre(11));
    EXPECT_EQ(Activities().GetCurrentRuntimeInfo("endless")->dailyDropResCount, 0);
    Activities().UpdateActivityTaskProgress(TotalKill, 200);
  }
}

// Tasks of a season that begins at midnight in a running game are reset then, and not again at the next start.
TEST_F(ActivityTest, ADayThatBeginsWithASeasonBeginsOnce) {
  SetTime(8, 23, 23);
  Profile();
  Calendar::Skip(Hour);
  WaitSecond();
  Activities().UpdateActivityTaskProgress(TotalKill, 200);
  Activities().CollectActivityTaskRewards("endless", {3}, true);
  Quit();
  Start();
  Activities().UpdateActivityTaskProgress(TotalKill, 200);
  EXPECT_THAT(CanCollect(true), IsEmpty());
}

// A battle was paused over midnight, and ends before the game has checked the date.
TEST_F(ActivityTest, ProgressAfterMidnightCountsForTheNewSeason) {
  Profile().progressData.AddData(TotalKill, 150);
  Profile().progressData.SetMaxData(EndlessStageClear, 5);
  SetTime(8, 24);
  Profile().progressData.SetMaxData(EndlessStageClear, 4);
  Profile().progressData.AddData(TotalKill, 30);
  WaitSecond();
  EXPECT_EQ(Activities().GetActivityTaskStatus("endless", 3, true)->CurrentProgress, 30);
  EXPECT_EQ(Activities().GetActivityTaskStatus("endless", 11, false)->CurrentProgress, 4);
}

TEST_F(ActivityTest, AClockThatWasAheadForAWhileChangesNothing) {
  Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 5);
  Activities().CollectActivityTaskRewards("endless", {11}, false);
  for (int month : {10, 7}) {
    Quit();
    SetTime(month, 31);
    Start();
    Profile();
  }
  EXPECT_EQ(Season(), 12);
  EXPECT_TRUE(Activities().IsActivityEnable("endless"));
  Activities().SetActivityTaskMaxProgress("endless", EndlessStageClear, 10);
  EXPECT_THAT(CanCollect(false), ElementsAre(12));
}

TEST_F(ActivityTest, CountersChangeOnlyWhileTheirPeriodAllowsIt) {
  ActivityData& a = Activities();
  EXPECT_TRUE(a.UpdateMaxStageNo("tower", 9));
  EXPECT_FALSE(a.UpdateMaxStageNo("tower", 9));
  EXPECT_TRUE(a.AddVipFeatureKey("tower", "double_TowerFallingRate"));
  EXPECT_FALSE(a.AddVipFeatureKey("tower", "double_TowerFallingRate"));
  SetTime(8, 23);
  EXPECT_FALSE(a.UpdateMaxStageNo("tower", 10));
  EXPECT_TRUE(a.AddGiftCount("tower", 1, 2));
  EXPECT_FALSE(a.AddGiftCount("tower", 1, 0));
  EXPECT_TRUE(a.IsGiftLimitReached("tower", 1, 2));
  EXPECT_FALSE(a.IsGiftLimitReached("tower", 1, 0));
  EXPECT_FALSE(a.SetGiftCount("tower", 2, -1));
  EXPECT_TRUE(a.SetGiftCount("tower", 2, 3) && a.ResetGiftCount("tower", 1));
  EXPECT_EQ(a.GetGiftCount("tower", 1), 0);
  EXPECT_EQ(a.GetGiftCount("tower", 2), 3);
  EXPECT_TRUE(a.ResetAllGiftCounts("tower"));
  EXPECT_EQ(a.GetGiftCount("tower", 2), 0);
  EXPECT_TRUE(a.AddExchangeConsume("tower", 40) && a.AddExchangeCount("tower", 1, 1));
  Quit();
  Start();
  EXPECT_EQ(Activities().GetExchangeConsume("tower"), 40);
  EXPECT_EQ(Activities().GetMaxStageNo("tower"), 9);
  EXPECT_TRUE(Activities().HasVipFeature("tower", "double_TowerFallingRate"));
  SetTime(8, 24);  // over, and not closed yet
  EXPECT_FALSE(Activities().AddExchangeCount("tower", 1, 1));
  EXPECT_FALSE(Activities().AddGiftCount("other", 1, 1));
  EXPECT_EQ(Activities().GetGiftCount("other", 1), 0);
}

TEST_F(ActivityTest, UnknownIdsInAProfileAreHarmless) {
  GameSaveStore::SetJsonRoot(
      R"({"actData": {"refreshDate": "2026-07-31", "settleRes": [{"mode": "endless", "res": {"5": 9}}],
    "CurActivityInfos": [{"mode": "gone", "activityId": 3}, {"mode": "endless", "activityId": 999},
      {"mode": "tower", "activityId": 12, "dailyTaskStatus": {"77": {"id": 77, "f": true}}}]}})");
  EXPECT_EQ(Season(), 12);
  EXPECT_EQ(Season("gone"), 0);
  EXPECT_FALSE(Activities().CanCollectActivity("tower"));
  Activities().CheckSettleRes("endless");
  EXPECT_EQ(Activities().PassActivityInfos.size(), 2u);
}

TEST_F(ActivityTest, Countdowns) {
  const int64_t now = ActivityData::GetServerNowUtcSec();
  struct {
    int64_t left;
    const char *start, *end;
  } cases[] = {{0, "(即将开启)", "(兑换已结束)"},
               {59, "(即将开启)", "(兑换即将结束)"},
               {61, "(1分钟后开启)", "(兑换剩余时间1分钟)"},
               {3659, "(1小时后开启)", "(兑换剩余时间1小时)"},
               {3660, "(1小时后开启)", "(兑换剩余时间1小时1分钟)"},
               {86400 + 3540, "(1天后开启)", "(兑换剩余时间1天)"},
               {26 * 3600, "(1天2小时后开启)", "(兑换剩余时间1天2小时)"}};
  for (auto& [left, start, end] : cases) {
    EXPECT_EQ(ActivityData::CalculateTimeUntilStart(now + left), start);
    EXPECT_EQ(ActivityData::CalculateTimeUntilEnd(now + left, "兑换"), end);
  }
  EXPECT_EQ(ActivityData::CalculateDaysUntilEnd(now + 86399), 0);
  EXPECT_EQ(ActivityData::CalculateDaysUntilEnd(now - 200000), 0);
  EXPECT_EQ(ActivityData::FormatTime(now), "7月31日 12点");
  Calendar::Set(DateTime(2026, 7, 31, 4), {-7 * Hour.ticks});
  EXPECT_EQ(ActivityData::FormatTime(now), "7月30日 21点");
}

// ---- Red dots

TEST_F(ActivityTest, RedDotsShowAvailableRewards) {
  using namespace ActivityRedDotManager;
  Activities().AddGiftCount("endless", 1, 5);
  EXPECT_FALSE(HasAnyRedDot("endless"));

  Wallet().AddRes(ResType::EndlessGotchaCoin, 99);
  EXPECT_FALSE(HasLuckyDrawAvailable("endless"));
  Wallet().AddRes(ResType::EndlessGotchaCoin, 1);
  EXPECT_TRUE(HasLuckyDrawAvailable("endless"));
  EXPECT_FALSE(HasLuckyDrawAvailable("tower"));

  const Config::ActivityResExchange &piece = *Tables::TbActivityResExchange.Get("endless", 1),
                                    &background = *Tables::TbActivityResExchange.Get("endless", 2);
  Wallet().AddRes(ResType::EndlessExchangeCoin, 599);
  Activities().UpdateMaxStageNo("endless", 9);
  EXPECT_FALSE(IsExchangeItemAvailable(piece));
  Activities().UpdateMaxStageNo("endless", 10);
  EXPECT_TRUE(IsExchangeItemAvailable(piece));
  EXPECT_FALSE(IsExchangeItemAvailable(background));
  Wallet().AddRes(ResType::EndlessExchangeCoin, 1);
  EXPECT_TRUE(IsExchangeItemAvailable(background));
  Profile().skinData.UnlockSkin(background.ExchangeTo.ItemId, false);
  EXPECT_FALSE(IsExchangeItemAvailable(background));

  Activities().UpdateActivityTaskProgress(TotalKill, 200);
  SetTime(9, 30);  // over: a task can still be taken as long as its record stands
  ActivityRedDotInfo info = GetRedDotInfo("endless");
  EXPECT_TRUE(info.HasTaskRewards && info.HasAnyRedDot);
  EXPECT_FALSE(info.HasFreeGifts || info.HasExchangeableItems || info.HasLuckyDraw);
}

TEST_F(ActivityTest, RedDotEventsNameTheirMode) {
  std::vector<std::string> told;
  Subscription one = ActivityRedDotManager::OnRedDotStateChanged.Add([&](auto& mode) { told.push_back(mode); });
  Subscription all = OnActivityRedDotStateChange.Add([&](auto& mode) { told.push_back("event " + mode); });
  ActivityRedDotManager::RefreshRedDotState();
  Activities().AddGiftCount("tower", 1, 1);
  EXPECT_THAT(told, ElementsAre("endless", "tower", "event all", "tower", "event tower"));
}
