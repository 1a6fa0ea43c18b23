#pragma once
// The very first battle has a row and a scene of its own; for the player it is the first stage.
#include "game/common/StageInfo.h"
#include "game/config/StageType.h"

inline constexpr StageInfo GuideStage{1, 0, StageType::Normal}, FirstStage{1, 1, StageType::Normal};
