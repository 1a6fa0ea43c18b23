#include "game/common/ShowBaseWarning.h"

#include "base/Time.h"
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
  if (Time.real - last <= showBaseWarningInterval) return;
  last = Time.real;
  Windows::Show("UIBaseWarning");
}
