// How long until an activity begins or ends.
#include "base/DateTime.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "game/player/ActivityData.h"

namespace {
struct TimeLeft {
  explicit TimeLeft(int64_t until) : seconds(until - ActivityData::GetServerNowUtcSec()) {}
  int64_t seconds;
  int64_t days = seconds / 86400, hours = seconds % 86400 / 3600, minutes = seconds % 3600 / 60;
};

template <class... A>
std::string Say(const char* sentence, const A&... values) {
  return FormatText(Localization::GetString(sentence), values...);
}
}  // namespace

std::string ActivityData::CalculateTimeUntilStart(int64_t startTime) {
  const TimeLeft left(startTime);
  if (left.seconds < 60) return Say("(即将开启)");
  if (left.days > 0 && left.hours > 0) return Say("({0}天{1}小时后开启)", left.days, left.hours);
  if (left.days > 0) return Say("({0}天后开启)", left.days);
  if (left.hours > 0) return Say("({0}小时后开启)", left.hours);
  return Say("({0}分钟后开启)", left.minutes);
}

std::string ActivityData::CalculateTimeUntilEnd(int64_t endTime, const std::string& word) {
  const TimeLeft left(endTime);
  const std::string what = Localization::GetString(word);
  if (left.seconds <= 0) return Say("({0}已结束)", what);
  if (left.seconds < 60) return Say("({0}即将结束)", what);
  if (left.days > 0 && left.hours > 0) return Say("({0}剩余时间{1}天{2}小时)", what, left.days, left.hours);
  if (left.days > 0) return Say("({0}剩余时间{1}天)", what, left.days);
  if (left.hours > 0 && left.minutes > 0) return Say("({0}剩余时间{1}小时{2}分钟)", what, left.hours, left.minutes);
  if (left.hours > 0) return Say("({0}剩余时间{1}小时)", what, left.hours);
  return Say("({0}剩余时间{1}分钟)", what, left.minutes);
}

int ActivityData::CalculateDaysUntilStart(int64_t startTime) {
  return static_cast<int>(std::max<int64_t>(0, TimeLeft(startTime).days));
}

std::string ActivityData::FormatTime(int64_t timestamp) {
  const DateTime utc = DateTime::FromUnixSeconds(timestamp), local = utc + Calendar::ZoneOffset(utc);
  return Say("{0}月{1}日 {2}点", local.Month(), local.Day(), local.Hour());
}
