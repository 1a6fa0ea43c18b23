#include "game/common/DateUtils.h"

#include <charconv>
#include <stdexcept>

#include "base/Crypto.h"
#include "base/Format.h"
#include "base/Preferences.h"
#include "base/Time.h"
#include "engine/net/Udp.h"
#include "framework/SystemLanguage.h"
#include "game/common/CloudBackend.h"
#include "game/common/Singleton.h"

namespace {
constexpr TimeSpan FixedZone{8 * TimeSpan::PerHour};
constexpr TimeSpan SameStart{5 * TimeSpan::PerMinute};  // what the device's clock may drift while it stays on
constexpr TimeSpan MostApart{TimeSpan::PerDay};

bool IsWithin(DateTime a, DateTime b, TimeSpan span) { return a - b < span && b - a < span; }
TimeSpan Uptime() { return {Calendar::UptimeMilliseconds() * (TimeSpan::PerSecond / 1000)}; }
DateTime Before(DateTime t, TimeSpan span) { return t + TimeSpan{-span.ticks}; }

// ---- The moments that the device remembers. The encryption is no real protection: nothing paid relies on them.

std::string RememberedKey() {
  constexpr char Name[] = "SecureTimeKey";
  auto key = Crypto::FromBase64(Preferences.Get(Name, ""));
  if (key && key->size() == 16) return *key;
  std::string fresh = Crypto::RandomBytes(16);
  Preferences.Set(Name, Crypto::Base64(fresh));
  return fresh;
}

void Remember(const char* name, DateTime time) {
  std::string kept = std::to_string(time.ticks);
  try {
    const std::string start = Crypto::RandomBytes(16);
    kept = start + Crypto::Encrypt(RememberedKey(), start, kept);
  } catch (const std::exception& e) {
    Log::Error("时间加密失败: {}", e.what());
  }
  Preferences.Set(name, Crypto::Base64(kept));
}

DateTime ReadTicks(const std::string& text) {
  int64_t ticks = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), ticks);
  return error == std::errc{} && end == text.data() + text.size() ? DateTime(ticks) : DateTime();
}

// Encrypted, or the plain digits as they are or in Base64.
DateTime Remembered(const char* name) {
  std::string text = Preferences.Get(name, "");
  std::string packed = Crypto::FromBase64(text).value_or("");
  if (packed.size() > 16)
    if (auto plain = Crypto::Decrypt(RememberedKey(), packed.substr(0, 16), packed.substr(16)))
      if (DateTime time = ReadTicks(*plain); !time.IsNever()) return time;
  DateTime time = ReadTicks(packed);
  return time.IsNever() ? ReadTicks(text) : time;
}

// ---- Time servers

uint32_t BigEndian(const std::string& bytes, size_t at) {
  uint32_t value = 0;
  for (size_t i = at; i < at + 4; i++) value = value << 8 | static_cast<uint8_t>(bytes[i]);
  return value;
}

// Seconds since 1900 and their fraction, from byte 40. The count began again in 2036.
std::optional<DateTime> ParseNtpResponse(const std::string& response) {
  if (response.size() < 48) return std::nullopt;
  int64_t seconds = BigEndian(response, 40), fraction = BigEndian(response, 44);
  if (seconds == 0 && fraction == 0) return std::nullopt;  // the server does not know the time itself
  if (seconds < int64_t{1} << 31) seconds += int64_t{1} << 32;
  return DateTime(1900, 1, 1) + TimeSpan{seconds * TimeSpan::PerSecond + (fraction * TimeSpan::PerSecond >> 32)};
}

Task<std::optional<DateTime>> AskTimeServer() {
  const auto& ntp = Util::DateUtils::Ntp;
  const bool isChinese = SystemLanguage() == Language::ChineseSimplified;
  std::string question(48, '\0');
  question[0] = 0x1B;  // version 3, asked by a client
  auto response = co_await SendUdpRequest(isChinese ? ntp.ChinaServer : ntp.DefaultServer, ntp.Port, question,
                                          ntp.TimeoutMs / 1000.0);
  co_return response ? ParseNtpResponse(*response) : std::nullopt;
}

Task<std::optional<DateTime>> AskCloud() {
  std::optional<DateTime> time;
  try {
    time = co_await Cloud.GetServerTime();
  } catch (const std::exception& e) {
    Log::Warning("The cloud's time could not be read: {}", e.what());
  }
  co_return time;
}

class Clock : public Singleton<Clock> {
 public:
  bool isNetworkTimeValid = false, isTimeSyncing = false;

  // Without a backend the device's time counts, and no server is asked.
  Task<> Refresh() {
    if (!Cloud.IsEnabled() || std::exchange(isTimeSyncing, true)) co_return;
    if (auto time = co_await AskCloud())
      Apply(*time);
    else
      co_await AskTimeServers();
    isTimeSyncing = false;
  }

  DateTime Now() {
    DateTime device = Calendar::UtcNow();
    if (!Cloud.IsEnabled()) return device;
    if (isNetworkTimeValid) return start + Uptime();
    DateTime trusted = TrustedStart() + Uptime();
    return IsWithin(trusted, device, {MostApart.ticks + 1}) ? trusted : device;
  }

 private:
  Task<> AskTimeServers() {
    for (int failures = 0; failures < Util::DateUtils::Ntp.MaxRetries;) {
      if (auto time = co_await AskTimeServer()) {
        Apply(*time);
        co_return;
      }
      isNetworkTimeValid = false;
      co_await Delay(++failures * Util::DateUtils::Ntp.RetryDelayMs / 1000.0);
    }
  }

  void Apply(DateTime networkTime) {
    isNetworkTimeValid = true;
    Remember("LastKnownNetworkTime", networkTime);
    Trust(Before(networkTime, Uptime()));
  }

  void Trust(DateTime newStart) {
    start = newStart;
    startByDevice = DeviceStart();
    Remember("SecureStartupTime", start);
    Remember("SystemStartupTimestamp", startByDevice);
    Preferences.Save();
  }

  // When the device started, by the clock that can be trusted most.
  DateTime TrustedStart() {
    if (start.IsNever()) {
      start = Remembered("SecureStartupTime");
      startByDevice = Remembered("SystemStartupTimestamp");
      if (start.IsNever() || startByDevice.IsNever()) {
        Trust(DeviceStart());
        Refresh();
      }
    }
    if (!IsWithin(DeviceStart(), startByDevice, SameStart)) Trust(DeviceStart());  // restarted, or its clock was set
    return start;
  }
  static DateTime DeviceStart() { return Before(Calendar::UtcNow(), Uptime()); }

  DateTime start, startByDevice;  // when the device started: truly, and by its own clock at the time of learning it
};
}  // namespace

namespace Util::DateUtils {
void Initialize() { RefreshNetworkTime(); }
Task<> RefreshNetworkTime() { return Clock::Instance().Refresh(); }

// Waits only while a request runs: otherwise no answer would ever come.
Task<> WaitForNetworkTimeSync(int timeoutMs) {
  double end = Time.real + timeoutMs / 1000.0;
  if (IsTimeSyncing()) co_await Until([end] { return !IsTimeSyncing() || Time.real > end; });
}
bool IsNetworkTimeValid() { return Clock::Instance().isNetworkTimeValid; }
bool IsTimeSyncing() { return Clock::Instance().isTimeSyncing; }

DateTime GetServerTime() { return Clock::Instance().Now(); }
DateTime GetLocalServerTime() { return GetServerTime() + Calendar::ZoneOffset(); }
int64_t GetUTCTimeSeconds() { return GetServerTime().UnixSeconds(); }
int64_t GetUtcTodayZeroTimestamp() { return GetServerTime().Date().UnixSeconds(); }

DateTime GetFixedZoneTime() { return GetServerTime() + FixedZone; }
int64_t GetFixedZoneTimeSeconds() { return GetUTCTimeSeconds(); }
DateTime ConvertUTCTimeSecondsToLocalDateTime(int64_t utcSeconds) {
  return DateTime::FromUnixSeconds(utcSeconds) + FixedZone;
}
DateTime GetNextDayZeroTime() { return GetFixedZoneTime().Date().AddDays(1); }

std::string GetFormattedDate(int dayOffset) { return GetFixedZoneTime().AddDays(dayOffset).DateText(); }
std::string GetFormattedWeek(int dayOffset) {
  const DateTime day = GetFixedZoneTime().AddDays(dayOffset);
  return FormatText("{0:D4}-{1:D2}-{2}Week", day.Year(), day.Month(), (day.Day() - 1) / 7 + 1);
}

int64_t GetContinuousWeekFromEpoch() {
  DateTime firstMonday(1969, 12, 29);
  return (GetFixedZoneTime() - firstMonday).Days() / 7;
}
int GetCurrentWeekOfYear() {
  const DateTime now = GetFixedZoneTime(), newYear(now.Year(), 1, 1);
  return ((now - newYear).Days() + newYear.DaysSinceMonday()) / 7 + 1;
}
std::string GetTimeUntilNextWeek() {
  const DateTime now = GetFixedZoneTime();
  const TimeSpan left = now.Date().AddDays(7 - now.DaysSinceMonday()) - now;
  return FormatText(Localization::GetString("{0} 天 {1} 小时"), left.Days(), left.Hours());
}
int GetDaysBetween(const std::string& startDate, const std::string& endDate) {
  DateTime start, end;
  if (!DateTime::FromText(startDate, start) || !DateTime::FromText(endDate, end))
    throw std::invalid_argument(FormatText("'{0}' or '{1}' is no date", startDate, endDate));
  return (end - start).Days();
}
}  // namespace Util::DateUtils
