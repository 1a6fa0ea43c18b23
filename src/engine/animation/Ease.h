#pragma once
// How a movement gathers and loses speed between its two ends.
#include "base/Record.h"

// In: slow at first. Out: slow at the end. Back swings past one end by a tenth. InFlash is InQuad. Hold waits and jumps
// at the end.
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InQuart, OutQuart, InOutQuart, InBack,
     OutBack, InOutBack, InFlash, Hold)

float Eased(Ease ease, float part);  // from the part of the time, 0 to 1, to the part of the way
