#pragma once
// Dates, spans of time, and the device's calendar. Days and seasons of the game follow these; movement and waits follow
// the clocks of Time.h.
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

struct TimeSpan {
  static constexpr int64_t PerSecond = 10'000'000, PerMinute = 60 * PerSecond, PerHour = 60 * PerMinute,
                           PerDay = 24 * PerHour;
  int64_t ticks = 0;  // of 100 ns

  static constexpr TimeSpan FromSeconds(double v) { return {static_cast<int64_t>(v * PerSecond)}; }
  auto operator<=>(const TimeSpan&) const = default;
  // Parts, as a countdown shows them: 1 day, 2 hours, 3 minutes.
  int Days() const { return static_cast<int>(ticks / PerDay); }
  int Hours() const { return static_cast<int>(ticks / PerHour % 24); }
  int Minutes() const { return static_cast<int>(ticks / PerMinute % 60); }
  int Seconds() const { return static_cast<int>(ticks / PerSecond % 60); }
  // The whole span in one unit.
  double TotalHours() const { return static_cast<double>(ticks) / PerHour; }
  double TotalSeconds() const { return static_cast<double>(ticks) / PerSecond; }
};

// A date and time without a zone: its user must know which clock it came from. The smallest one, which a new DateTime
// has, means never. Sums are clamped to the years 1 to 9999.
struct DateTime {
  int64_t ticks = 0;  // of 100 ns since 0001-01-01; saved files hold them
  static constexpr int64_t LastTick = 3'155'378'975'999'999'999, UnixStart = 621'355'968'000'000'000;

  DateTime() = default;
  constexpr explicit DateTime(int64_t ticks) : ticks(ticks < 0 ? 0 : ticks > LastTick ? LastTick : ticks) {}
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static DateTime FromUnixSeconds(int64_t seconds);
  auto operator<=>(const DateTime&) const = default;

  bool IsNever() const { return ticks == 0; }
  int Year() const;
  int Month() const;  // 1 to 12
  int Day() const;    // 1 to 31
  int Hour() const { return SinceMidnight().Hours(); }
  int Minute() const { return SinceMidnight().Minutes(); }
  int Second() const { return SinceMidnight().Seconds(); }
  int DaysSinceMonday() const { return static_cast<int>(ticks / TimeSpan::PerDay % 7); }
  DateTime Date() const { return DateTime(ticks - SinceMidnight().ticks); }
  TimeSpan SinceMidnight() const { return {ticks % TimeSpan::PerDay}; }
  int64_t UnixSeconds() const;

  friend DateTime operator+(DateTime t, TimeSpan span);
  friend TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
  DateTime AddDays(double days) const { return *this + TimeSpan::FromSeconds(days * 86400); }
  DateTime AddHours(double hours) const { return *this + TimeSpan::FromSeconds(hours * 3600); }
  DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }

  std::string DateText() const;  // 2026-07-31
  std::string ToText() const;    // 2026-07-31T18:05:00.25, with up to seven decimals
  // Either form; a zone at the end ("Z", "+08:00") is ignored. False leaves `out` as it was.
  static bool FromText(std::string_view text, DateTime& out);
};

// The device's clock. Tests and scripts set it and let it run from there.
namespace Calendar {
DateTime UtcNow();
TimeSpan ZoneOffset(DateTime utc = UtcNow());  // local time minus UTC at that time, summer time included
int64_t UptimeMilliseconds();                  // since the device started, sleep included: players cannot set it back
void Set(DateTime utc, TimeSpan zoneOffset);
void Skip(TimeSpan span);  // as if the device had been on for that much longer
void Reset();
}  // namespace Calendar
