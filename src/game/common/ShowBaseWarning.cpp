#include "game/common/ShowBaseWarning.h"

#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/common/Singleton.h"

namespace {
struct BaseWarnings : Singleton<BaseWarnings> {
  double last = 0;  // real time
};
}  // namespace

void ShowBaseWarning() {
  constexpr double showBaseWarningInterval = 2;  // seconds of real time
  double& last = BaseWarnings::Instance().last;
  constexpr double pauseOfSound = 8;  // one sound per siege
  const double since = Time.real - last;
  if (since <= showBaseWarningInterval) return;
  if (since > pauseOfSound) Audio::PlayInterface("sfx_ui_warning");
  last = Time.real;
  Windows::Show("UIBaseWarning");
}
