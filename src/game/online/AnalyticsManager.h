#pragma once
// Events, errors and frame rates, collected and sent to the cloud in batches. While the online services are switched
// off, events only go to the phone's own side of the app (PlatformBridge.h).
#include <string>

#include "base/Json.h"
#include "base/Log.h"
#include "framework/FrameLoop.h"
#include "game/common/Singleton.h"

class AnalyticsManager : public SingletonBehaviour<AnalyticsManager> {
 public:
  void LogEvent(const std::string& eventName, const Json::Object& data = {});
  Task<> FlushEvents();
  void OnLoad() override;

 private:
  Json::Object GetCurrentCommonProperties() const;
  Task<> FlushLoop();
  Task<> PersistLoop();
  Task<> PerformanceLoop();
  void PersistEventQueue();
  void HandleLogMessage(LogLevel level, std::string_view message);

  Json::Array _eventQueue;  // the oldest first
  Json::Object _commonProperties;
  double _sessionStartTime = 0;
  OrderedMap<std::string, double> _recentlyLoggedErrors;  // when, in real time
  std::unique_ptr<Log::Listener> errors;
  FrameHook::Listener atQuit;
  size_t persistedCount = 0;
  bool isSending = false;
  bool hasFailed = false;  // the last send: only the loop retries, or each event would resend the queue
};
