#include "game/online/AnalyticsManager.h"

#include <algorithm>

#include "base/Crypto.h"
#include "base/Device.h"
#include "base/Time.h"
#include "base/Utf8.h"
#include "engine/Content.h"
#include "game/common/CloudBackend.h"
#include "game/online/AuthManager.h"
#include "game/online/ChannelUtils.h"
#include "game/online/PlatformBridge.h"
#include "game/player/GameData.h"
#include "game/save/NativeKeyValueStore.h"
#include "ui/Canvas.h"

namespace {
constexpr char LocalEventCacheKey[] = "analytics_event_cache", SessionKey[] = "analytics_session_index";
constexpr size_t BatchSize = 50, MostKept = 1000, LongestError = 500;
// Seconds of real time.
constexpr double FlushInterval = 180, PersistInterval = 5, ErrorCooldown = 300, SampleInterval = 600,
                 SampleDuration = 5;

// The value below which that share of the sorted ones lies.
float CalculatePercentile(const std::vector<float>& sorted, double share) {
  const double position = static_cast<double>(sorted.size() - 1) * share;
  const auto below = static_cast<size_t>(position);
  const float next = sorted[std::min(below + 1, sorted.size() - 1)];
  return sorted[below] + static_cast<float>(position - static_cast<double>(below)) * (next - sorted[below]);
}

// Without tags and blanks around it.
std::string CleanErrorMessage(std::string_view message) {
  std::string text;
  for (size_t i = 0; i < message.size(); i++) {
    const size_t end = message[i] == '<' ? message.find('>', i) : message.npos;
    if (end == message.npos)
      text += message[i];
    else
      i = end;
  }
  return std::string(Trimmed(text).substr(0, LongestError));
}

std::string ScreenResolution() {
  const Vec2 size = Canvas::Size() * Canvas::PixelsPerUnit();
  return fmt::format("{:.0f}x{:.0f}", size.x, size.y);
}

const bool hearsEvents = LogEvent.Set([](const std::string& eventName, const Json::Object& data) {
  AnalyticsManager::Instance().LogEvent(eventName, data);
});
}  // namespace

void AnalyticsManager::OnLoad() {
  if (!LeanCloudService::IsEnabled()) return;
  _sessionStartTime = Time.real;
  const int session = NativeKeyValueStore::GetInt(SessionKey, 0) + 1;
  NativeKeyValueStore::SetInt(SessionKey, session);
  _commonProperties = {{"sessionId", Crypto::Guid()},
                       {"sessionIndex", session},
                       {"appVersion", ChannelUtils::GetVersion()},
                       {"platform", "Linux"},
                       {"osVersion", Device::This().system},
                       {"deviceModel", Device::This().processor},
                       {"deviceType", "Desktop"},
                       {"screenResolution", ScreenResolution()},
                       {"systemMemory", Device::This().memory},
                       {"channel", ChannelUtils::GetChannelName()}};
  Guarded("events of the last run", [&] {
    const Json kept = Json::Parse(NativeKeyValueStore::GetString(LocalEventCacheKey, "{}"));
    _eventQueue = kept["events"].Items();
  });
  errors =
      std::make_unique<Log::Listener>([this](LogLevel level, std::string_view text) { HandleLogMessage(level, text); });
  atQuit = FrameHook::Add(FrameHook::Quit, [this] {
    PersistEventQueue();
    NativeKeyValueStore::Save();
  });
  FlushLoop();
  PersistLoop();
  PerformanceLoop();
}

void AnalyticsManager::LogEvent(const std::string& eventName, const Json::Object& data) {
  if (eventName.empty()) return Log::Error("Event name cannot be null or empty.");
  ForwardEvent(eventName, data);
  if (!LeanCloudService::IsEnabled()) return;
  Json::Object event = GetCurrentCommonProperties();
  event["eventName"] = eventName;
  event["clientTimestamp"] = LeanCloudService::DateText(Calendar::UtcNow());
  for (const auto& [name, value] : data) event[name] = value;
  _eventQueue.emplace_back(std::move(event));
  if (!isSending && _eventQueue.size() > MostKept) _eventQueue.erase(_eventQueue.begin());
  if (_eventQueue.size() >= BatchSize && !hasFailed) FlushEvents();
}

// The profile is never created for an event: before the sign-in it would be empty.
Json::Object AnalyticsManager::GetCurrentCommonProperties() const {
  Json::Object properties = _commonProperties;
  properties["timeSinceSessionStart"] = Time.real - _sessionStartTime;
  properties["networkType"] = Device::HasNetwork() ? "LocalAreaNetwork" : "NotReachable";
  properties["playTime"] = GameData::IsValid() ? GameData::Instance().PlayTime() : 0;
  if (AuthManager::IsValid() && AuthManager::Instance().IsLoggedIn())
    properties["userId"] = AuthManager::Instance().CurrentUser->objectId;
  return properties;
}

Task<> AnalyticsManager::FlushEvents() {
  if (isSending || _eventQueue.empty() || AuthManager::SessionToken().empty()) co_return;
  isSending = true;
  const size_t count = _eventQueue.size();  // kept until the server has them: the game may end before
  const bool isTaken = co_await LeanCloudService::LogAnalyticsEventsAsync(_eventQueue);
  isSending = false;
  hasFailed = !isTaken;
  if (isTaken) _eventQueue.erase(_eventQueue.begin(), _eventQueue.begin() + static_cast<ptrdiff_t>(count));
  PersistEventQueue();
  Preferences.SaveOnWorker();
}
Task<> AnalyticsManager::FlushLoop() {
  while (true) {
    co_await DelayReal(FlushInterval);
    co_await FlushEvents();
  }
}

void AnalyticsManager::PersistEventQueue() {
  persistedCount = _eventQueue.size();
  if (_eventQueue.empty())
    NativeKeyValueStore::DeleteKey(LocalEventCacheKey);
  else
    NativeKeyValueStore::SetString(LocalEventCacheKey, Json(Json::Object{{"events", _eventQueue}}).Write());
}
Task<> AnalyticsManager::PersistLoop() {
  while (true) {
    co_await DelayReal(PersistInterval);
    if (_eventQueue.size() == persistedCount) continue;
    PersistEventQueue();
    Preferences.SaveOnWorker();
  }
}

// Repeated errors count once in ErrorCooldown seconds. Errors of sending make no new event.
void AnalyticsManager::HandleLogMessage(LogLevel level, std::string_view message) {
  if (level < LogLevel::Error || message.find("logEvent") != message.npos) return;
  std::string text = CleanErrorMessage(message);
  const double* last = _recentlyLoggedErrors.Find(text);
  if (last && Time.real - *last < ErrorCooldown) return;
  if (_recentlyLoggedErrors.size() > MostKept) _recentlyLoggedErrors.clear();
  _recentlyLoggedErrors[text] = Time.real;
  LogEvent("system_error",
           {{"errorMessage", text}, {"stackTrace", ""}, {"logType", "Error"}});  // the log knows no stack
}

Task<> AnalyticsManager::PerformanceLoop() {
  while (true) {
    co_await DelayReal(SampleInterval);
    std::vector<float> rates;  // frames in a second
    for (const double end = Time.real + SampleDuration; Time.real < end; co_await NextFrame())
      if (Time.realDelta > 0) rates.push_back(1 / Time.realDelta);
    if (rates.empty()) continue;
    std::ranges::sort(rates);
    float sum = 0;
    for (float rate : rates) sum += rate;
    LogEvent("performance_snapshot", {{"avgFps", sum / static_cast<float>(rates.size())},
                                      {"minFps", rates.front()},
                                      {"p95Fps", CalculatePercentile(rates, 0.95)},
                                      {"sampleDuration", SampleDuration},
                                      {"context", Content::SceneName()}});
  }
}
