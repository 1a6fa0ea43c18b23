#include "base/DateTime.h"

#include <fmt/format.h>

#include <charconv>
#include <chrono>
#include <ctime>
#include <optional>

#include "base/Time.h"

using namespace std::chrono;

namespace {
// From 0001-01-01 to 1970-01-01.
constexpr int DaysBeforeUnix = DateTime::UnixStart / TimeSpan::PerDay;

year_month_day Parts(DateTime t) {
  return sys_days(days(static_cast<int>(t.ticks / TimeSpan::PerDay) - DaysBeforeUnix));
}

// Reads exactly `digits` digits, and the separator if one follows.
std::optional<int> TakeNumber(std::string_view& text, size_t digits, char separator) {
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + std::min(digits, text.size()), value);
  if (error != std::errc{} || end != text.data() + digits || value < 0) return std::nullopt;
  text.remove_prefix(digits);
  if (!text.empty() && text.front() == separator) text.remove_prefix(1);
  return value;
}

int64_t TakeFraction(std::string_view& text) {
  int64_t ticks = 0, unit = TimeSpan::PerSecond;
  while (!text.empty() && text.front() >= '0' && text.front() <= '9') {
    unit /= 10;
    ticks += (text.front() - '0') * unit;
    text.remove_prefix(1);
  }
  return ticks;
}

bool IsZone(std::string_view text) {
  return text.empty() || text == "Z" || (text.size() == 6 && (text[0] == '+' || text[0] == '-') && text[3] == ':');
}

bool TakeClock(std::string_view text, DateTime& t) {
  auto hour = TakeNumber(text, 2, ':'), minute = TakeNumber(text, 2, ':'), second = TakeNumber(text, 2, '.');
  if (!hour || !minute || !second || *hour > 23 || *minute > 59 || *second > 59) return false;
  t = DateTime(t.ticks + *hour * TimeSpan::PerHour + *minute * TimeSpan::PerMinute + *second * TimeSpan::PerSecond +
               TakeFraction(text));
  return IsZone(text);
}
}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  sys_days date = year_month_day(std::chrono::year(year), std::chrono::month(month), std::chrono::day(day));
  int64_t days = date.time_since_epoch().count() + DaysBeforeUnix;
  *this = DateTime(days * TimeSpan::PerDay + hour * TimeSpan::PerHour + minute * TimeSpan::PerMinute +
                   second * TimeSpan::PerSecond);
}
DateTime DateTime::FromUnixSeconds(int64_t seconds) { return DateTime(UnixStart) + TimeSpan::FromSeconds(seconds); }

int DateTime::Year() const { return static_cast<int>(Parts(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Parts(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Parts(*this).day())); }

int64_t DateTime::UnixSeconds() const {  // rounded down, also before 1970
  int64_t since = ticks - UnixStart;
  return since / TimeSpan::PerSecond - (since % TimeSpan::PerSecond < 0);
}

DateTime operator+(DateTime t, TimeSpan span) {
  int64_t sum;
  if (__builtin_add_overflow(t.ticks, span.ticks, &sum)) sum = span.ticks < 0 ? 0 : DateTime::LastTick;
  return DateTime(sum);
}

std::string DateTime::DateText() const { return fmt::format("{:04}-{:02}-{:02}", Year(), Month(), Day()); }

std::string DateTime::ToText() const {
  std::string text = fmt::format("{}T{:02}:{:02}:{:02}", DateText(), Hour(), Minute(), Second());
  if (int64_t fraction = ticks % TimeSpan::PerSecond) {
    text += fmt::format(".{:07}", fraction);
    text.erase(text.find_last_not_of('0') + 1);
  }
  return text;
}

bool DateTime::FromText(std::string_view text, DateTime& out) {
  auto year = TakeNumber(text, 4, '-'), month = TakeNumber(text, 2, '-'), day = TakeNumber(text, 2, 'T');
  if (!year || !month || !day || *year < 1) return false;
  if (!year_month_day(std::chrono::year(*year), std::chrono::month(*month), std::chrono::day(*day)).ok()) return false;
  DateTime read(*year, *month, *day);
  if (!text.empty() && !TakeClock(text, read)) return false;
  out = read;
  return true;
}

// ---- The device's calendar ----------------------------------------------------------------------------------------

namespace {
struct Setting {
  DateTime utc;
  TimeSpan zoneOffset;
  int64_t uptime;  // when it was set
};
// Once set, the calendar follows the frame time: a scripted run has the same dates every time.
constexpr int64_t UptimeAtStart = 3'600'000;  // milliseconds
std::optional<Setting> setting;
TimeSpan skipped;
}  // namespace

int64_t Calendar::UptimeMilliseconds() {
  int64_t slept = skipped.ticks / (TimeSpan::PerSecond / 1000);
  if (setting) return UptimeAtStart + static_cast<int64_t>(Time.real * 1000) + slept;
  timespec t;
  clock_gettime(CLOCK_BOOTTIME, &t);
  return t.tv_sec * 1000 + t.tv_nsec / 1'000'000 + slept;
}

DateTime Calendar::UtcNow() {
  if (setting) return setting->utc.AddSeconds((UptimeMilliseconds() - setting->uptime) / 1000.0);
  auto now = duration_cast<microseconds>(system_clock::now().time_since_epoch());
  return DateTime(DateTime::UnixStart + now.count() * 10) + skipped;
}

TimeSpan Calendar::ZoneOffset(DateTime utc) {
  if (setting) return setting->zoneOffset;
  time_t then = utc.UnixSeconds();
  tm local;
  localtime_r(&then, &local);
  return {local.tm_gmtoff * TimeSpan::PerSecond};
}

void Calendar::Set(DateTime utc, TimeSpan zoneOffset) {
  setting = {utc, zoneOffset, 0};
  setting->uptime = UptimeMilliseconds();
}
void Calendar::Skip(TimeSpan span) { skipped.ticks += span.ticks; }
void Calendar::Reset() {
  setting.reset();
  skipped = {};
}
