#include "game/common/QualitySettingHelper.h"

#include <algorithm>

#include "base/Preferences.h"
#include "engine/visual/Quality.h"

namespace {
constexpr char DevicePerformanceTierKey[] = "DevicePerformanceTier2";
constexpr char PerfEvaluatedKey[] = "PerfEvaluated2";  // 1 once the device has been rated

// A chip belongs to the tier when its name holds one of the brands and one of the models.
struct Chip {
  const char *brands, *models;
  int tier;
};
// The first that fits decides.
constexpr Chip GraphicsChips[] = {
    {"adreno", "650|660|7", 3},
    {"mali", "mali-g78|mali-g710", 3},
    {"adreno", "640|630", 2},
    {"mali", "mali-g77|mali-g76", 2},
};
constexpr Chip Processors[] = {
    {"kirin|hi", "9000|9100|9200|9300", 3},
    {"kirin|hi", "820|985|990", 2},
    {"kirin|hi", "710|810|659|658|655", 1},
    {"snapdragon", "8 gen|888|870|865|855", 3},
    {"snapdragon", "7 gen|780|765|750|730", 2},
    {"snapdragon", "6|4", 1},
    {"exynos", "2200|2100|1080|990|9820", 3},
    {"exynos", "1380|1280|980|9611", 2},
    {"exynos", "850|7885|7872", 1},
    {"mediatek|dimensity", "9200|9000|8200|8100|8000", 3},
    {"mediatek|dimensity", "1200|1100|1000|800|700", 2},
    {"mediatek|dimensity", "600|500|400", 1},
};

bool HasOneOf(std::string_view name, std::string_view pieces) {
  while (!pieces.empty())
    if (name.find(NextPart(pieces, '|')) != name.npos) return true;
  return false;
}

int TierOf(std::string name, std::span<const Chip> chips) {
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  auto fits = [&](const Chip& chip) { return HasOneOf(name, chip.brands) && HasOneOf(name, chip.models); };
  auto found = std::ranges::find_if(chips, fits);
  return found == chips.end() ? 0 : found->tier;
}
}  // namespace

void QualitySettingHelper::InitializeQualitySystem() {
  if (Preferences.Get(PerfEvaluatedKey, 0) == 1) {
    DevicePerformanceTier = Preferences.Get(DevicePerformanceTierKey, 2);
    return;
  }
  DevicePerformanceTier = EvaluateDevicePerformance(GraphicsName, Device::This());
  Preferences.Set(DevicePerformanceTierKey, DevicePerformanceTier);
  SetQuality(true);
  Settings.Set("Setting.Quality", true);
  Settings.Save();
  Preferences.Set(PerfEvaluatedKey, 1);
  Preferences.Save();
}

int QualitySettingHelper::EvaluateDevicePerformance(const std::string& graphics, const Device& device) {
  constexpr int Much = 6000, Little = 3000;  // megabytes
  if (int tier = TierOf(graphics, GraphicsChips)) return tier;
  if (int tier = TierOf(device.processor, Processors)) return tier;
  if (device.memory >= Much) return device.processorCount >= 8 ? 3 : device.processorCount > 5 ? 2 : 1;
  return device.memory >= Little && device.processorCount >= 6 ? 2 : 1;
}

void QualitySettingHelper::SetQuality(bool high) {
  if (DevicePerformanceTier < 2) return SetQualityLevelWithFrameRate(QualityLevel::VeryLow, 30, false);
  int level = high ? DevicePerformanceTier : DevicePerformanceTier - 1;
  SetQualityLevelWithFrameRate(static_cast<QualityLevel>(level), high ? 60 : 30, high);
}

void QualitySettingHelper::SetQualityLevelWithFrameRate(QualityLevel level, int frameRate, bool outline) {
  PictureQuality = Quality::OfLevel(static_cast<int>(level) - 1);
  PictureQuality.frameRate = frameRate;
  PictureQuality.hasOutlines = outline && level >= QualityLevel::Medium;
  // Without a graphics card smoothness and soft shadows would take four fifths of the time of each frame.
  if (GraphicsName.starts_with("llvmpipe")) {
    PictureQuality.samples = 1;
    PictureQuality.shadowSize = 1024;
    PictureQuality.hasSoftShadows = PictureQuality.hasSmoothFigures = false;
  }
}

void QualitySettingHelper::SetQualityLevel(QualityLevel level) {
  SetQualityLevelWithFrameRate(level, level == QualityLevel::High ? 60 : 30, true);
}

void QualitySettingHelper::SetRenderScale(float scale) { PictureQuality.scale = Clamp01(scale); }
float QualitySettingHelper::GetRenderScale() { return PictureQuality.scale; }
