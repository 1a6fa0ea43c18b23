#pragma once
// Small helpers for windows.
#include <string>

#include "base/Task.h"

namespace Util::GameUtil {
// Whether a tap counts: not within `t` seconds of real time after the last one that did. Taps with one key share it.
bool CanClick(const std::string& key, float t = 0.5f);
inline bool CanClick(float t = 0.5f) { return CanClick("_default_", t); }
void ClearClickRecords();  // the next tap of every key counts

// Before something that needs the cloud. A game without a cloud backend counts as online, a backend that does not
// answer within 8 seconds as out of reach.
Task<bool> IsOnline();

// Maps `value` from the range of the first two numbers to that of the other two, without clamping.
inline float Remap(float value, float from1, float to1, float from2, float to2) {
  return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}
}  // namespace Util::GameUtil
