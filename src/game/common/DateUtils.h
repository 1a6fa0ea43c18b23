#pragma once
// The game clock: what day and hour it is for resets, seasons, cooldowns and everything else that lasts longer than a
// run. It follows network time once it has one, and goes on by the device's uptime, so that setting the phone's clock
// moves nothing. Without network it trusts what it learned on an earlier run, as long as the device was neither
// restarted nor set, and never further than a day from the device's own clock. A game without a cloud backend always
// goes by the device's own clock.
//
// A game day begins at 00:00 in UTC+8, a game week on Monday: "fixed zone" means that wall clock.
#include <string>

#include "base/DateTime.h"
#include "base/Task.h"

namespace Util::DateUtils {
struct NtpConfig {
  std::string DefaultServer = "pool.ntp.org";
  std::string ChinaServer = "cn.pool.ntp.org";  // for devices set to Chinese
  int Port = 123;
  int TimeoutMs = 5000;  // for one answer
  int MaxRetries = 3;
  int RetryDelayMs = 3000;  // of game time before the next attempt, times the number of failures so far
};
inline NtpConfig Ntp;

void Initialize();            // once, at the start of the program
Task<> RefreshNetworkTime();  // does nothing while one runs
Task<> WaitForNetworkTimeSync(int timeoutMs = 10000);
bool IsNetworkTimeValid();
bool IsTimeSyncing();

DateTime GetServerTime();       // UTC
DateTime GetLocalServerTime();  // in the device's time zone
int64_t GetUTCTimeSeconds();
int64_t GetUtcTodayZeroTimestamp();

DateTime GetFixedZoneTime();
int64_t GetFixedZoneTimeSeconds();                                  // Unix time, the same all over the world
DateTime ConvertUTCTimeSecondsToLocalDateTime(int64_t utcSeconds);  // to the fixed zone
DateTime GetNextDayZeroTime();
std::string GetFormattedDate(int dayOffset = 0);  // 2026-07-31
std::string GetFormattedWeek(int dayOffset = 0);  // 2026-07-5Week, the week of the month
int64_t GetContinuousWeekFromEpoch();             // grows by one every Monday
int GetCurrentWeekOfYear();                       // week 1 is that of 1 January
std::string GetTimeUntilNextWeek();
int GetDaysBetween(const std::string& startDate, const std::string& endDate);  // throws when one is no date
}  // namespace Util::DateUtils
