#pragma once
// Turns the player's one switch, high or low quality, into what this device can draw. The device is rated on the first
// start and keeps its rating.
#include "base/Device.h"
#include "base/Record.h"

ENUM(QualityLevel, VeryLow, Low, Medium, High)

namespace QualitySettingHelper {
inline int DevicePerformanceTier = 2;  // 1 to 3, the strongest

void InitializeQualitySystem();  // once, before the first SetQuality
inline void EvaluateDevicePerformanceAndSetDefaultQuality() { InitializeQualitySystem(); }
int EvaluateDevicePerformance(const std::string& graphics, const Device& device);

void SetQuality(bool high);
// `outline`: ink lines around figures, where the level has them at all.
void SetQualityLevelWithFrameRate(QualityLevel level, int frameRate, bool outline);
void SetQualityLevel(QualityLevel level);

// Of the picture's width and height, 0 to 1.
void SetRenderScale(float scale);
float GetRenderScale();
}  // namespace QualitySettingHelper
