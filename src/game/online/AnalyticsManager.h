#pragma once
// What the game tells about how it is played. Nothing is sent while the online services are switched off.
#include <string>

#include "base/Json.h"
#include "game/common/Singleton.h"

class AnalyticsManager : public SingletonBehaviour<AnalyticsManager> {
 public:
  void LogEvent(const std::string&, const Json::Object& = {}) {}
};
