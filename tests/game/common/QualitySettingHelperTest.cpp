#include <gtest/gtest.h>

#include "base/Preferences.h"
#include "engine/visual/Quality.h"
#include "game/common/QualitySettingHelper.h"

namespace {
struct QualityTest : testing::Test {
  ~QualityTest() override {
    Preferences.DeleteAll();
    Settings.DeleteAll();
    PictureQuality = {};
    QualitySettingHelper::DevicePerformanceTier = 2;
  }
};
}  // namespace

TEST_F(QualityTest, DevicesAreRatedByTheirChipsThenByTheirSize) {
  struct {
    const char *graphics, *processor;
    int processors, memory, tier;
  } cases[] = {
      {"Adreno (TM) 740", "", 1, 1000, 3},
      {"Adreno (TM) 640", "", 1, 1000, 2},
      {"Mali-G710 MC10", "", 1, 1000, 3},
      {"Mali-G76", "", 1, 1000, 2},
      {"", "Hisilicon Kirin 990", 8, 8000, 2},
      {"Mali-G52", "Hisilicon Kirin 710", 8, 8000, 1},
      {"", "Snapdragon 8 Gen 2", 1, 1000, 3},
      {"", "Qualcomm Snapdragon", 8, 4000, 2},  // no model: by size
      {"", "MediaTek Dimensity 1200", 8, 8000, 2},
      {"", "", 8, 6000, 3},
      {"", "", 6, 6000, 2},
      {"", "", 5, 6000, 1},
      {"", "", 8, 2999, 1},
      {"", "", 5, 3000, 1},
  };
  for (auto& c : cases) {
    Device device{.processor = c.processor, .processorCount = c.processors, .memory = c.memory};
    EXPECT_EQ(QualitySettingHelper::EvaluateDevicePerformance(c.graphics, device), c.tier)
        << c.graphics << c.processor << c.processors << " " << c.memory;
  }
}

TEST_F(QualityTest, TheSwitchMeansWhatTheDeviceCanDraw) {
  struct {
    int tier;
    bool high;
    int level, frameRate;
    bool outline;
  } cases[] = {{3, true, 2, 60, true},   {3, false, 1, 30, false}, {2, true, 1, 60, true},
               {2, false, 0, 30, false}, {1, true, 0, 30, false},  {1, false, 0, 30, false}};
  for (auto& c : cases) {
    QualitySettingHelper::DevicePerformanceTier = c.tier;
    QualitySettingHelper::SetQuality(c.high);
    Quality wanted = Quality::OfLevel(c.level);
    wanted.frameRate = c.frameRate;
    wanted.hasOutlines = c.outline;
    EXPECT_EQ(PictureQuality, wanted) << c.tier << c.high;
  }
}

TEST_F(QualityTest, WithoutAGraphicsCardPicturesStaySimpleButWhole) {
  GraphicsName = "llvmpipe (LLVM 15.0.6, 256 bits)";
  QualitySettingHelper::DevicePerformanceTier = 3;
  QualitySettingHelper::SetQuality(true);
  EXPECT_EQ(PictureQuality,
            (Quality{.samples = 1, .shadowSize = 1024, .hasSoftShadows = false, .hasSmoothFigures = false}));
  GraphicsName.clear();
}

TEST_F(QualityTest, ADeviceIsRatedOnce) {
  QualitySettingHelper::InitializeQualitySystem();
  EXPECT_TRUE(Settings.Get("Setting.Quality", false));
  Preferences.Set("DevicePerformanceTier2", 1);
  Settings.Set("Setting.Quality", false);
  QualitySettingHelper::InitializeQualitySystem();
  EXPECT_EQ(QualitySettingHelper::DevicePerformanceTier, 1);
  EXPECT_FALSE(Settings.Get("Setting.Quality", true));
}
