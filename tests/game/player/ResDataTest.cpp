#include "game/config/TaskConditionType.h"
#include "tests/game/player/BagFixture.h"

namespace {
struct ResDataTest : BagFixture {
  int changes = 0;
  Subscription onChange;
  void CountChanges() {
    changes = 0;
    onChange = GameResChangeEvent.Add([this] { changes++; });
  }
};
}  // namespace

TEST_F(ResDataTest, SpendingMayGoBelowZeroButNotFromAMissingResource) {
  Wallet().AddRes(ResType::Gene, 3);
  Wallet().UseRes(ResType::Gene, 10);
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), -7);
  EXPECT_EQ(Wallet().resConsumeDict.Get(ResType::Gene), 10);
  EXPECT_EQ(Wallet().resGetDict.Get(ResType::Gene), 3);

  CountChanges();
  Wallet().UseRes(ResType::Diamond, 5);
  Wallet().AddRes(ResType::Diamond, 0);
  Wallet().AddRes(ResType::All, 5);  // no such resource
  EXPECT_EQ(changes, 0);
  EXPECT_FALSE(Wallet().GetItemData(ResType::Diamond));
  EXPECT_EQ(Wallet().GetRes(ResType::All), 0);
}

TEST_F(ResDataTest, AmountsAreClampedInsteadOfOverflowing) {
  Wallet().AddRes(ResType::Gene, 2'000'000'000);
  Wallet().AddRes(ResType::Gene, 2'000'000'000);
  EXPECT_EQ(Wallet().GetRes(ResType::Gene), 2'147'483'647);
}

TEST_F(ResDataTest, TheHighestNumberOfCoinsCountsForTasks) {
  Wallet().AddRes(ResType::GotchaCoin, 30);
  Wallet().UseRes(ResType::GotchaCoin, 25);
  Wallet().AddRes(ResType::GotchaCoin, 10);
  EXPECT_EQ(Count(TaskConditionType::GotchaCoinResSave), 30);
}

TEST_F(ResDataTest, ADayFillsUpToTheLimitOnce) {
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 5);  // a new player's
  EXPECT_EQ(Wallet().resGetDict.Get(ResType::SweepTicket), 5);
  Wallet().UseRes(ResType::SweepTicket, 3);
  Wallet().AddRes(ResType::AdTicket, 2);
  Wallet().UseRes(ResType::TowerTicket, 9);
  Save();
  Kill();
  Start();
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 2);  // the same day

  Calendar::Skip({12 * TimeSpan::PerHour});  // 00:00 in the game's zone
  CountChanges();                            // only now: a restart removes all subscribers
  Wallet().CheckResAutoFill();
  Wallet().UseRes(ResType::TowerTicket, 1);
  Wallet().CheckResAutoFill();
  EXPECT_EQ(Wallet().GetRes(ResType::SweepTicket), 5);
  EXPECT_EQ(Wallet().GetRes(ResType::AdTicket), 7);
  EXPECT_EQ(Wallet().GetRes(ResType::TowerTicket), 4);
  EXPECT_EQ(changes, 3);  // two refilled, one used
}
