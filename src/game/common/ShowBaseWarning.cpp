#include "game/common/ShowBaseWarning.h"

#include "base/Time.h"
#include "framework/Windows.h"

void ShowBaseWarning() {
  constexpr double showBaseWarningInterval = 2;  // seconds of real time
  static double lastShowBaseWarningTime = 0;
  if (Time.real < lastShowBaseWarningTime) lastShowBaseWarningTime = 0;  // the clock has begun anew
  if (Time.real - lastShowBaseWarningTime <= showBaseWarningInterval) return;
  lastShowBaseWarningTime = Time.real;
  Windows::Show("UIBaseWarning");
}
