// Features with a time limit: battle pass, monthly cards, and the hours between two videos.
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "tests/game/player/ShopFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct BattlePassTest : ShopFixture {
  static BattlePassData& Pass() { return Profile().battlePassData; }
  static void AddExp(int exp) { Wallet().AddRes(ResType::ExpBattlePass, exp); }
  static int Exp() { return Wallet().GetRes(ResType::ExpBattlePass); }
};
struct MonthlyCardTest : ShopFixture {
  enum { Cocoa = 101, Library = 102 };
  MonthlyCardTest() {
    SetTime(2026, 3, 1);
    StartUp();
  }
  static MonthlyCardData& Cards() { return Profile().monthlyCardData; }
  static PlayerFeatureData& Features() { return Profile().playerFeatureData; }
  static std::string End(size_t i) { return Cards().ActiveCards[i].ExpireDate; }
};
struct RewardVideoTest : SaveFixture {
  static RewardVideoData& Videos() { return Profile().rewardVideoData; }
};
}  // namespace

// ---- Battle pass

TEST_F(BattlePassTest, EveryLevelPaysOnceOnEveryOpenTrack) {
  StartUp();
  EXPECT_FALSE(Pass().CanClaim());
  AddExp(250);
  EXPECT_TRUE(Pass().CanClaim());
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 2u);
  EXPECT_FALSE(Pass().CanClaim());
  EXPECT_THAT(Pass().CollectAllAvailableRewards(), IsEmpty());

  Pass().UnlockPassVip1();  // ten levels more
  EXPECT_EQ(Exp(), 1250);
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 10u + 12);
  AddExp(2100);  // level 33, three beyond the last
  std::vector<Config::RewardBean> rewards = Pass().CollectAllAvailableRewards();
  EXPECT_EQ(rewards.size(), 2u * 21);
  EXPECT_EQ(rewards.back().Count, 30);
  AddExp(100);
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 2u);
  Pass().UnlockPassVip2();
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 2u * 15 + 49);
  EXPECT_FALSE(Pass().CanClaim());
}

TEST_F(BattlePassTest, AGiftOfAnySizeIsClaimedAtOnce) {
  StartUp();
  AddExp(10'000'000);
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 1000u);
  EXPECT_FALSE(Pass().CanClaim());
}

TEST_F(BattlePassTest, ALevelMayBringNothing) {
  StartUp();
  const_cast<Config::BattlePassDetail*>(Tables::TbBattlePassDetail.Get(Pass().CurrentSeason, 2))->Pass1Reward = {};
  AddExp(200);
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 1u);
  EXPECT_FALSE(Pass().CanClaim());
}

TEST_F(BattlePassTest, SeasonsChangeWhenTheGameStarts) {
  StartUp();
  int season = Pass().CurrentSeason;
  AddExp(340);
  Pass().UnlockPassVip1();
  int64_t left = Pass().GetSeasonLeftTime();
  EXPECT_GT(left, 0);
  auto restart = [&] {
    Quit();
    Start();
    StartUp();
  };
  restart();
  EXPECT_EQ(Exp(), 1340);
  Calendar::Skip({(left + 1) * TimeSpan::PerSecond});
  RunFrames(60 * 62);  // the date is checked every minute
  EXPECT_EQ(Pass().GetSeasonLeftTime(), 0);
  EXPECT_EQ(Pass().CollectAllAvailableRewards().size(), 2u * 13);
  EXPECT_EQ(Pass().CurrentSeason, season);
  restart();
  EXPECT_EQ(Pass().CurrentSeason, season + 1);
  EXPECT_EQ(Pass().LastSeason, season);
  EXPECT_EQ(Pass().LastBattleExp, 1340);
  EXPECT_EQ(Exp(), 0);
  EXPECT_FALSE(Pass().GetCurrenBattlePassDetailData()->isUnlockVip1);
  SetTime(2036, 6, 1);  // after the last one
  restart();
  EXPECT_EQ(Pass().CurrentSeason, -1);
  Pass().UnlockPassVip1();
  EXPECT_FALSE(Pass().CanClaim());
  EXPECT_EQ(Exp(), 0);
}

TEST_F(BattlePassTest, AClockThatWasAheadTakesNothingAway) {
  StartUp();
  const int season = Pass().CurrentSeason;
  AddExp(340);
  Pass().UnlockPassVip1();
  for (int year : {2027, 2026, 2027, 2028, 2026, 2036, 2036, 2026}) {
    SetTime(year, 8, 1);
    Quit();
    Start();
    StartUp();
    EXPECT_EQ(Pass().CurrentSeason == season, year == 2026);
  }
  EXPECT_EQ(Exp(), 1340);
  EXPECT_TRUE(Pass().GetCurrenBattlePassDetailData()->isUnlockVip1);
}

TEST_F(BattlePassTest, ASeasonThatTheTablesLackGivesWayToTheNext) {
  Restart("battlePass", R"({"CurrentSeason": 999, "battlePassDetailData": {"999": {"freeClaimList": [1]}}})");
  EXPECT_EQ(Pass().CurrentSeason, 12);
  EXPECT_EQ(Pass().LastSeason, 999);
  SetTime(2036, 6, 1);  // there is none: a newer game may know it
  Restart("battlePass", R"({"CurrentSeason": 999, "battlePassDetailData": {"999": {"freeClaimList": [1]}}})");
  EXPECT_EQ(Pass().CurrentSeason, 999);
  EXPECT_FALSE(Pass().CanClaim());
  EXPECT_THAT(Pass().CollectAllAvailableRewards(), IsEmpty());
}

// ---- Monthly cards

TEST_F(MonthlyCardTest, ACardLastsThirtyDaysAndCanBeExtended) {
  EXPECT_EQ(Cards().ActiveCards.size(), 2u);  // each player's
  Cards().ActivateOrExtendCard(Cocoa);
  EXPECT_EQ(End(2), "2026-03-30");
  SetTime(2026, 3, 10);
  Cards().ActivateOrExtendCard(Cocoa);
  EXPECT_EQ(End(2), "2026-04-29");
  EXPECT_EQ(Cards().ActiveCards[2].PurchaseDate, "2026-03-01");
  Cards().ActivateOrExtendCard(1);
  EXPECT_EQ(End(0), "9999-12-31");
  SetTime(2026, 4, 29, 23, 59);
  EXPECT_TRUE(Cards().IsCardActive(Cocoa));
  EXPECT_EQ(EnergyData::GetMaxEnergy(), Tables::TbGameConfig->DefaultMaxEnergy + 40);
  SetTime(2026, 4, 30);
  EXPECT_FALSE(Cards().IsCardActive(Cocoa));
  EXPECT_EQ(Cards().GetActiveCardInfoBySource("Vip").size(), 2u);
  EXPECT_EQ(Cards().GetClaimableCards("Vip").size(), 1u);
  Cards().CleanupExpiredCards();
  EXPECT_FALSE(Features().HasFeature("energy_max_1"));
  EXPECT_EQ(Features().GetFeatureValue("energy_max_1"), 40);
  SetTime(2026, 4, 1);  // the clock had only been ahead
  Cards().CleanupExpiredCards();
  EXPECT_TRUE(Cards().IsCardActive(Cocoa));
  EXPECT_TRUE(Features().HasFeature("energy_max_1"));
}

TEST_F(MonthlyCardTest, ABoughtCardOpensThePostThatGivesItsDailyRewards) {
  StartUp();
  EXPECT_FALSE(Profile().unlockData.IsUseUnlock("vipSystem"));
  Cards().ActivateOrExtendCard(Cocoa);
  EXPECT_TRUE(Profile().unlockData.IsUseUnlock("vipSystem"));
}

TEST_F(MonthlyCardTest, EachDayIsClaimedOnce) {
  EXPECT_THAT(Cards().GetClaimableCards("Gift"), ElementsAre(&Cards().ActiveCards[1]));
  Cards().MarkCardAsClaimedToday(&Cards().ActiveCards[1]);
  EXPECT_THAT(Cards().GetClaimableCards("Gift"), IsEmpty());
  EXPECT_EQ(Cards().GetClaimableCards("Vip").size(), 1u);
  SetTime(2026, 3, 2);
  EXPECT_EQ(Cards().GetClaimableCards("Gift").size(), 1u);
}

TEST_F(MonthlyCardTest, AFeatureStaysWhileAnActiveCardGrantsIt) {
  Cards().ActivateOrExtendCard(Cocoa);
  Cards().ActivateOrExtendCard(Library);
  SetTime(2026, 3, 31);  // both are over; one is bought again before the cleanup
  Cards().ActivateOrExtendCard(Cocoa);
  EXPECT_TRUE(Features().HasFeature("energy_max_1"));
  EXPECT_TRUE(Features().HasFeature("nest_4"));
  EXPECT_FALSE(Features().HasFeature("hatch_speed"));
}

TEST_F(MonthlyCardTest, CardsThatTheTablesLackAreKept) {
  Errors errors;
  Restart("monthly", R"({"ActiveCards": [{"CardTemplateId": 77, "ExpireDate": "2026-05-01"}]})");
  EXPECT_THAT(errors.lines, ElementsAre("MonthlyCardTemplate not found for id: 77"));
  EXPECT_EQ(Cards().ActiveCards.size(), 3u);
  EXPECT_EQ(Cards().GetClaimableCards("Vip").size(), 1u);
  Cards().ActivateOrExtendCard(77);
  EXPECT_EQ(End(0), "2026-05-01");
}

// ---- Reward videos

TEST_F(RewardVideoTest, TheNextOneWaitsForHoursOrForMidnight) {
  tables.Set(Tables::TbRewardVideoInfo,
             std::vector<Config::RewardVideoInfo>{{"thrice", "", 1, 3}, {"always", "", 2, 0}});
  ShopFixture::SetTime(2026, 7, 31, 10);
  ShopFixture::StartUp();
  EXPECT_FALSE(Videos().IsCoolingDown("thrice"));
  auto next = [](const char* key) { return Videos().GetNextRewardTime(key).ToText().substr(0, 16); };
  for (const char* expected : {"2026-07-31T11:00", "2026-07-31T12:00", "2026-08-01T00:00"}) {
    Videos().UseRewardVideo("thrice");
    EXPECT_EQ(next("thrice"), expected);
    EXPECT_TRUE(Videos().IsCoolingDown("thrice"));
    Calendar::Skip({TimeSpan::PerHour});
  }
  EXPECT_TRUE(Videos().IsCoolingDown("thrice"));
  ShopFixture::SetTime(2026, 7, 31, 23, 30);
  Videos().UseRewardVideo("always");
  EXPECT_EQ(next("always"), "2026-08-01T00:00");

  ShopFixture::SetTime(2026, 8, 1);
  for (int seconds = 0; seconds < 62; seconds++) RunFrames(60);  // the date is checked every minute
  EXPECT_FALSE(Videos().IsCoolingDown("thrice"));
  EXPECT_EQ(Videos().GetStatus("thrice").useCount, 0);
  EXPECT_EQ(Videos().totalUseCount.Get("thrice"), 3);
}
