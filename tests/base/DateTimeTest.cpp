#include <gtest/gtest.h>

#include "base/DateTime.h"

TEST(DateTime, TextsGoThereAndBack) {
  struct Case {
    DateTime time;
    const char* text;
  };
  for (auto [time, text] : {Case{DateTime(2024, 2, 29), "2024-02-29T00:00:00"}, Case{DateTime(), "0001-01-01T00:00:00"},
                            Case{DateTime(1969, 12, 31, 23, 59, 58), "1969-12-31T23:59:58"},
                            Case{DateTime(DateTime(2026, 7, 31, 18, 5).ticks + 2500001), "2026-07-31T18:05:00.2500001"},
                            Case{DateTime(INT64_MAX), "9999-12-31T23:59:59.9999999"}}) {
    DateTime read(1);
    EXPECT_EQ(time.ToText(), text);
    EXPECT_TRUE(DateTime::FromText(text, read));
    EXPECT_EQ(read, time);
  }
}

TEST(DateTime, ReadsDatesAndZonesAndRefusesTheRest) {
  DateTime t;
  EXPECT_TRUE(DateTime::FromText("2026-03-01", t));
  EXPECT_EQ(t.DateText(), "2026-03-01");
  EXPECT_TRUE(DateTime::FromText("2026-03-01T10:00:00.5+08:00", t));
  EXPECT_EQ(t.ticks % TimeSpan::PerSecond, 5'000'000);
  for (const char* wrong : {"", "2026", "2026-02-30", "2026-13-01", "0000-01-01", "2026-03-01T25:00:00",
                            "2026-03-01T10:00", "2026-03-01 tomorrow", "-026-03-01"})
    EXPECT_FALSE(DateTime::FromText(wrong, t)) << wrong;
  EXPECT_EQ(t.Hour(), 10);
}

TEST(DateTime, Arithmetic) {
  DateTime t(2026, 12, 31, 23, 30);
  EXPECT_EQ(t.AddDays(60).DateText(), "2027-03-01");
  EXPECT_EQ(t.AddHours(0.5), DateTime(2027, 1, 1));
  EXPECT_EQ(t.DaysSinceMonday(), 3);
  EXPECT_EQ(DateTime::FromUnixSeconds(1'000'000'000).ToText(), "2001-09-09T01:46:40");
  EXPECT_EQ(DateTime(1969, 12, 31, 23, 59, 59).UnixSeconds(), -1);
  EXPECT_TRUE(DateTime().AddHours(-8).IsNever()) << "never stays never in every zone west of Greenwich";
  TimeSpan left = DateTime(2027, 1, 2, 1, 2, 3) - t;
  EXPECT_EQ(left.Days() * 1000000 + left.Hours() * 10000 + left.Minutes() * 100 + left.Seconds(), 1013203);
}

TEST(DateTime, TheCalendarCanBeSet) {
  Calendar::Set(DateTime(2030, 1, 1), TimeSpan::FromSeconds(3600));
  EXPECT_EQ(Calendar::UtcNow().DateText(), "2030-01-01");
  EXPECT_EQ(Calendar::ZoneOffset().Hours(), 1);
  Calendar::Reset();
  EXPECT_NE(Calendar::UtcNow().DateText(), "2030-01-01");
}

TEST(DateTime, SummerAndWinterHaveTheirOwnZoneOffset) {
  const char* old = getenv("TZ");
  const std::string zone = old ? old : "";
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  EXPECT_EQ(Calendar::ZoneOffset(DateTime(2027, 3, 28, 0, 59)).Hours(), 1);
  EXPECT_EQ(Calendar::ZoneOffset(DateTime(2027, 3, 28, 1)).Hours(), 2);
  old ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
  tzset();
}
