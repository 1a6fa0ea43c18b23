#pragma once
// Small questions that windows ask.
#include <string>

#include "base/Task.h"

namespace Util::GameUtil {
// Whether a tap counts: not within `t` seconds of real time after the last one that did. Taps with one key share it.
bool CanClick(const std::string& key, float t = 0.5f);
inline bool CanClick(float t = 0.5f) { return CanClick("_default_", t); }

// Before something that needs the cloud. A game without a cloud backend counts as online, a backend that does not
// answer within 8 seconds as out of reach.
Task<bool> IsOnline();

// Where `value` lies between the first two numbers, between the other two; goes on beyond both ends.
inline float Remap(float value, float from1, float to1, float from2, float to2) {
  return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}
}  // namespace Util::GameUtil
