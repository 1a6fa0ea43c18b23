#include "game/config/Shop.h"
#include "tests/game/player/BagFixture.h"

namespace {
struct EnergyDataTest : BagFixture {
  EnergyDataTest() { tables.Set(Tables::TbVipFeature, std::vector<Config::VipFeature>{{"energy_max_1", "", 40}}); }
  static EnergyData& Energy() { return Profile().energyData; }
  static void StartUp() {  // recovery begins a moment after the profile
    Profile();
    RunFrames(20);
  }
};
}  // namespace

TEST_F(EnergyDataTest, ComesBackWhileThePlayerIsAway) {
  struct {
    int seconds, energy;
    float timer;
  } cases[] = {{1000, 13, 200}, {100'000, 30, 0}, {100, 10, 200}, {-5000, 10, 100}};
  StartUp();
  EXPECT_EQ(Energy().GetCurrentEnergy(), 30);  // a new player's
  for (auto [seconds, energy, timer] : cases) {
    Energy().CostEnergy(Energy().GetCurrentEnergy() - 10);
    Energy().recoveryTimer = 100;
    Energy().SaveData();
    Save();
    Kill();
    Start();
    Calendar::Skip({seconds * TimeSpan::PerSecond});
    StartUp();
    EXPECT_EQ(Energy().GetCurrentEnergy(), energy) << seconds;
    EXPECT_NEAR(Energy().recoveryTimer, timer, 2) << seconds;
  }
}

TEST_F(EnergyDataTest, ComesBackOnceForEachTimeAway) {
  StartUp();
  Energy().CostEnergy(20);
  for (int seconds : {1000, 0}) {
    Save();
    Kill();
    Start();
    Calendar::Skip({seconds * TimeSpan::PerSecond});
    StartUp();
    EXPECT_EQ(Energy().GetCurrentEnergy(), 13);
  }
}

TEST_F(EnergyDataTest, IsSpentAndComesBackUpToTheCap) {
  StartUp();
  Energy().UpdateTick(299);
  EXPECT_EQ(Energy().recoveryTimer, 0);  // full: no time is saved up
  EXPECT_FALSE(Energy().CostEnergy(31));
  EXPECT_TRUE(Energy().CostEnergy(1));
  Energy().UpdateTick(1000);  // back from another app
  EXPECT_EQ(Energy().GetCurrentEnergy(), 30);
  EXPECT_NEAR(Energy().recoveryTimer, 100, 0.1);
  Energy().AddEnergy(5);
  Energy().UpdateTick(1000);
  EXPECT_EQ(Energy().GetCurrentEnergy(), 35);
  Profile().playerFeatureData.AddFeature("energy_max_1", "card");
  Energy().UpdateTick(300);
  EXPECT_EQ(Energy().GetCurrentEnergy(), 36);  // the new cap counts at once
}

TEST_F(EnergyDataTest, ComesBackWhileTheDeviceSleepsWithTheGameOpen) {
  StartUp();
  Energy().CostEnergy(20);
  Calendar::Skip({1000 * TimeSpan::PerSecond});
  RunFrames();
  EXPECT_EQ(Energy().GetCurrentEnergy(), 13);
}
