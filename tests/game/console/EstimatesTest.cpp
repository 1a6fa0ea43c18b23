#include "base/Random.h"
#include "game/config/Stage.h"
#include "game/console/MainMapDebuggerWindows.h"
#include "game/console/Power.h"
#include "tests/TestFolder.h"
#include "tests/game/player/ShopFixture.h"

struct EstimatesTest : ShopFixture {};

// The plan of each run is drawn between two numbers: an estimate that draws it once is off by up to a third.
TEST_F(EstimatesTest, TwoEstimatesOfAStageAgree) {
  MainMapDebuggerWindows page;
  std::string table;
  Log::Listener listener([&](LogLevel, std::string_view line) {
    if (line.starts_with("资源")) table = line;
  });
  const auto read = [](const std::string& text, const char* before) {
    const size_t at = text.find(before);
    return at == text.npos ? 0 : std::stof(text.substr(at + std::strlen(before)));
  };
  for (const StageInfo& stage :
       {StageInfo{1, 3, StageType::Normal}, {3, 2, StageType::Hard}, {2, 0, StageType::Bonus}}) {
    float pieces[2], resources[2];
    for (int i : {0, 1}) {
      Util::InitRandom(static_cast<uint64_t>(i) + 1);
      pieces[i] = read(page.CalculateDropEquipSimple(stage), ": ");
      page.CalculateResDrop(stage);
      resources[i] = read(table, "WeaponUpgrade        | ");
    }
    EXPECT_GT(pieces[0], 1) << stage.ToString();
    EXPECT_GT(resources[0], 0) << table;
    EXPECT_NEAR(pieces[1], pieces[0], 0.05f * pieces[0]) << stage.ToString();
    EXPECT_NEAR(resources[1], resources[0], 0.05f * resources[0]) << stage.ToString();
  }
}

TEST_F(EstimatesTest, BossesCountInEstimates) {
  MainMapDebuggerWindows page;
  const StageInfo last{1, 3, StageType::Normal};
  const Config::StageData& row = *StageRow(last);
  const std::string line = page.CalculateDropEquipSimple(last);
  ASSERT_GT(row.BossDropCount, 0);
  EXPECT_GT(std::stof(line.substr(line.find(": ") + 2)), row.EquipDropTimes.y + 1);
}

TEST_F(EstimatesTest, TheSummaryHasAnEntryForEachStage) {
  int told = 0;
  Log::Listener listener([&](LogLevel, std::string_view line) { told += line.find("expEquipCount") != line.npos; });
  EXPECT_TRUE(MainMapDebuggerWindows().Press("计算全部装备掉落"));
  EXPECT_EQ(told, 70);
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
