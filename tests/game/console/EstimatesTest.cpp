#include "game/console/MainMapDebuggerWindows.h"
#include "game/console/Power.h"
#include "tests/TestFolder.h"
#include "tests/game/player/ShopFixture.h"

struct EstimatesTest : ShopFixture {};

TEST_F(EstimatesTest, EstimatedDropsMatchThePlanOfTheStage) {
  MainMapDebuggerWindows page;
  for (const StageInfo& stage : {StageInfo{1, 1, StageType::Normal}, {3, 2, StageType::Hard}}) {
    const std::string line = Finish(page.CalculateDropEquipSimple(stage));
    const float average = std::stof(line.substr(line.find(": ") + 2));
    EXPECT_GT(page.expEquipDropCount, 0);
    EXPECT_NEAR(average, page.expEquipDropCount, 0.1f * static_cast<float>(page.expEquipDropCount)) << line;
  }
  // This stage plans no drops, and its WaveDetail has another key than its WaveInfo.
  Finish(page.CalculateDropEquipSimple({1, 0, StageType::Bonus}));
  EXPECT_EQ(page.equipDropRateTimesAdpter, 1);
}

TEST_F(EstimatesTest, EstimatesRunOneAtATimeAndStopWithThePage) {
  int told = 0;
  Log::Listener listener([&](LogLevel, std::string_view line) { told += line.find("expEquipCount") != line.npos; });
  auto page = std::make_unique<MainMapDebuggerWindows>();
  for (int i = 0; i < 2; i++) EXPECT_TRUE(page->Press("计算全部装备掉落"));
  RunFrames(25);
  EXPECT_EQ(told, 2);  // ten frames a stage
  page = nullptr;
  RunFrames(25);
  EXPECT_EQ(told, 2);
}

TEST(Power, ReadsWhatTheSystemTells) {
  TestFolder battery;
  battery.Write("charge_now", "2500000\n");
  battery.Write("capacity", "50\n");
  battery.Write("voltage_now", "3850000\n");
  const Power power(battery.path);
  EXPECT_EQ(power.capacity, 5000);
  EXPECT_FLOAT_EQ(power.voltage, 3.85f);
  EXPECT_EQ(power.electricity(), 0);  // without current_now
  for (const auto& [reading, milliamperes] : {std::pair{"9999", 9999}, {"10000", 10}, {"-420000", -420000}}) {
    battery.Write("current_now", reading);
    EXPECT_EQ(power.electricity(), milliamperes);
  }
}
