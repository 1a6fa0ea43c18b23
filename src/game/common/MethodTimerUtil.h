#pragma once
// A stopwatch to find slow methods:
//
//   MethodTimerUtil::StartTiming(*this, "Refresh");
//   ...
//   MethodTimerUtil::EndTiming(*this, "Refresh");   // "UITaskPanel.Refresh: 3.2 ms" in the log
#include <chrono>
#include <map>
#include <string>

#include "base/ClassName.h"
#include "base/Log.h"

namespace MethodTimerUtil {
using Clock = std::chrono::steady_clock;
inline std::map<std::string, Clock::time_point> running;

template <class T>
std::string KeyOf(const T& caller, std::string_view methodName) {
  return ClassName(typeid(caller)) + "." + std::string(methodName);
}
// Does nothing when that one runs already.
template <class T>
void StartTiming(const T& caller, std::string_view methodName) {
  running.try_emplace(KeyOf(caller, methodName), Clock::now());
}
// Returns milliseconds, 0 for one that does not run.
template <class T>
double EndTiming(const T& caller, std::string_view methodName) {
  const auto found = running.find(KeyOf(caller, methodName));
  if (found == running.end()) return 0;
  const std::chrono::duration<double, std::milli> time = Clock::now() - found->second;
  Log::Info("{}: {:.1f} ms", found->first, time.count());
  running.erase(found);
  return time.count();
}
}  // namespace MethodTimerUtil
