// Everything that the buttons of the island have for the player, taken by one tap.
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/player/Presents.h"
#include "tests/game/player/ShopFixture.h"

using testing::IsEmpty;

namespace {
struct PresentsTest : ShopFixture {
  PresentsTest() { StartUp(); }
  static void Open(std::initializer_list<const char*> features) {
    for (const char* feature : features) Unlocks().Open(feature);
  }
  static void FinishTasks() {
    for (const Config::DailyTask& row : Tables::TbDailyTask.DataList())
      Profile().progressData.AddData(row.ConditionType, row.ConditionParam);
  }
  static int Glow() {  // of all tasks of a day
    int sum = 0;
    for (const Config::DailyTask& row : Tables::TbDailyTask.DataList()) sum += row.Rewards.Count;
    return sum;
  }
  static int Sum(const std::vector<ItemReward>& presents, ResType type) {
    int sum = 0;
    for (const ItemReward& present : presents)
      if (present.itemId == ResData::GetItemId(type)) sum += present.count;
    return sum;
  }
};

// The tasks bring more than enough glow for all chests of the day. These bring a level of the season.
TEST_F(PresentsTest, AllThatWaitsIsGivenOnceWithWhatItBrings) {
  Open({"taskSystem", "battlePassSystem", "vipSystem", "giftSystem"});
  FinishTasks();
  OpeningGifts().OnPurchaseSuccess(1);
  const int tokens = Wallet().GetRes(ResType::GotchaCoin);
  const std::vector<ItemReward> presents = TakePresents();
  EXPECT_EQ(Sum(presents, ResType::ExpDaily), Glow());
  EXPECT_EQ(Sum(presents, ResType::ExpBattlePass), 100);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), tokens + Sum(presents, ResType::GotchaCoin));
  EXPECT_FALSE(Tasks().CanCollectAny());
  EXPECT_FALSE(BattlePass().CanClaim());
  EXPECT_FALSE(OpeningGifts().HasClaimableRewards());
  for (const char* source : {"Vip", "Gift"}) EXPECT_THAT(MonthlyCards().GetClaimableCards(source), IsEmpty());
  EXPECT_THAT(TakePresents(), IsEmpty());
  Save();
  Kill();
  Start();
  StartUp();
  EXPECT_THAT(TakePresents(), IsEmpty());
}

TEST_F(PresentsTest, ClosedFeaturesKeepTheirs) {
  FinishTasks();
  EXPECT_THAT(TakePresents(), IsEmpty());
  Open({"taskSystem", "giftSystem"});
  EXPECT_EQ(Sum(TakePresents(), ResType::ExpDaily), Glow());
  EXPECT_THAT(MonthlyCards().GetClaimableCards("Gift"), IsEmpty());
  EXPECT_EQ(MonthlyCards().GetClaimableCards("Vip").size(), 1u);
}

TEST_F(PresentsTest, ATapAfterMidnightTakesNothingOfYesterday) {
  Open({"taskSystem"});
  FinishTasks();
  Calendar::Skip({TimeSpan::PerDay});
  EXPECT_EQ(Sum(TakePresents(), ResType::ExpDaily), 0);
}
}  // namespace
