#include <gtest/gtest.h>

#include <thread>

#include "base/Crypto.h"
#include "base/Preferences.h"
#include "framework/FrameLoop.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "tests/engine/LocalServer.h"

using namespace Util::DateUtils;

namespace {
const DateTime Phone(2024, 3, 1, 12), Server(2024, 3, 2, 9);  // the phone's clock is wrong by 21 hours
constexpr TimeSpan Minute{TimeSpan::PerMinute}, Day{TimeSpan::PerDay};

std::optional<DateTime> cloudTime;
Task<std::optional<DateTime>> GetCloudTime() {
  co_await NextFrame();
  co_return cloudTime;
}

struct DateUtilsTest : testing::Test {
  DateUtilsTest() {
    Preferences.DeleteAll();
    Calendar::Set(Phone, {});
    Cloud = {.IsEnabled = [] { return true; }, .GetServerTime = GetCloudTime};
    cloudTime = Server;
    Ntp = {.DefaultServer = "127.0.0.1", .ChinaServer = "127.0.0.1", .Port = 9};
  }
  ~DateUtilsTest() override {
    FrameLoop::Reset();
    Calendar::Reset();
    Preferences.DeleteAll();
    Cloud = {};
    Ntp = {};
  }
  static void Frames(int count, double seconds = 0.05) {
    for (int i = 0; i < count; i++) FrameLoop::Run(seconds);
  }
  static void Synchronise() {
    Initialize();
    Frames(3);
    ASSERT_TRUE(IsNetworkTimeValid());
  }
  // To the second: the device's clock runs while the test does.
  static void ExpectServerTime(DateTime expected) {
    EXPECT_NEAR((GetServerTime() - expected).TotalSeconds(), 0, 2) << GetServerTime().ToText();
  }
};
}  // namespace

TEST_F(DateUtilsTest, WithoutBackendItIsTheDevicesTime) {
  Cloud = {};
  ExpectServerTime(Phone);
  EXPECT_EQ(GetFixedZoneTime().Hour(), 20);
}

TEST_F(DateUtilsTest, NetworkTimeIgnoresChangesOfTheDeviceClock) {
  ExpectServerTime(Phone);
  Synchronise();
  ExpectServerTime(Server);
  Calendar::Set(Phone + Day, {});
  Calendar::Skip(Minute);
  ExpectServerTime(Server + Minute);
}

TEST_F(DateUtilsTest, TheNextRunKeepsTheTimeUntilTheDeviceClockIsChanged) {
  Synchronise();
  FrameLoop::Reset();
  cloudTime.reset();
  Calendar::Skip(Minute);
  ExpectServerTime(Server + Minute);
  Calendar::Set(Phone + TimeSpan{5 * Minute.ticks}, {});  // four minutes more than have passed
  ExpectServerTime(Server + Minute);
  Calendar::Set(Phone + TimeSpan{7 * Minute.ticks}, {});
  ExpectServerTime(Phone + TimeSpan{7 * Minute.ticks});
}

TEST_F(DateUtilsTest, ARememberedTimeFarFromTheDeviceClockIsIgnored) {
  cloudTime = Phone + TimeSpan{Day.ticks + 5 * Minute.ticks};
  Synchronise();
  FrameLoop::Reset();
  ExpectServerTime(Phone);
}

TEST_F(DateUtilsTest, RememberedTimesAreReadInEveryForm) {
  DateTime start = Server + TimeSpan{-Calendar::UptimeMilliseconds() * 10'000};
  DateTime deviceStart = Phone + TimeSpan{-Calendar::UptimeMilliseconds() * 10'000};
  std::string plain = std::to_string(start.ticks);
  for (auto& [text, expected] : std::vector<std::pair<std::string, DateTime>>{
           {plain, Server}, {Crypto::Base64(plain), Server}, {"soon", Phone}, {Crypto::Base64("soon"), Phone}}) {
    Preferences.Set("SecureStartupTime", text);
    Preferences.Set("SystemStartupTimestamp", std::to_string(deviceStart.ticks));
    ExpectServerTime(expected);
    FrameLoop::Reset();
  }
}

TEST_F(DateUtilsTest, ATimeServerAnswersWhenTheCloudDoesNot) {
  int server = BoundSocket(SOCK_DGRAM);
  Ntp.Port = PortOf(server);
  cloudTime.reset();
  std::thread answering([&] {
    const std::string in2024("\xE9\x3C\x7F\x00", 4), in2036("\x00\x00\x00\x10", 4);  // seconds since 1900
    std::string answer(48, '\0');
    for (const std::string& time : {std::string(), in2024, in2036}) {
      char question[64];
      sockaddr_in from{};
      socklen_t size = sizeof from;
      EXPECT_EQ(recvfrom(server, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&from), &size), 48);
      EXPECT_EQ(question[0], 0x1B);
      answer.replace(40, time.size(), time);
      sendto(server, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&from), size);
    }
  });
  auto wait = [] {
    for (int i = 0; i < 2000 && IsTimeSyncing(); i++) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      Frames(1, 0.01);
    }
  };
  Initialize();  // the first answer holds no time: another attempt follows
  wait();
  EXPECT_TRUE(IsNetworkTimeValid());
  ExpectServerTime(DateTime(2024, 1, 1));
  RefreshNetworkTime();
  wait();
  ExpectServerTime(DateTime(2036, 2, 7, 6, 28, 32));  // the NTP counter has wrapped around
  answering.join();
  close(server);
}

TEST_F(DateUtilsTest, WaitingEndsWithTheSynchronisationOrTheTimeLimit) {
  auto idle = WaitForNetworkTimeSync();
  EXPECT_TRUE(idle.IsDone());  // no sync runs
  Cloud.GetServerTime = []() -> Task<std::optional<DateTime>> {
    co_await Delay(5);
    co_return Server;
  };
  RefreshNetworkTime();
  auto shortWait = WaitForNetworkTimeSync(1000), longWait = WaitForNetworkTimeSync();
  Frames(30);
  EXPECT_TRUE(shortWait.IsDone());
  EXPECT_FALSE(longWait.IsDone());
  Frames(80);
  EXPECT_TRUE(longWait.IsDone() && IsNetworkTimeValid());
}

TEST_F(DateUtilsTest, GameDaysAndWeeksBeginInTheFixedZone) {
  Cloud = {};
  Calendar::Set(DateTime(2024, 1, 1, 16), {-5 * TimeSpan::PerHour});
  EXPECT_EQ(GetFormattedDate(), "2024-01-02");
  EXPECT_EQ(GetFormattedDate(-1), "2024-01-01");
  EXPECT_EQ(GetNextDayZeroTime(), DateTime(2024, 1, 3));
  EXPECT_EQ(GetLocalServerTime().Hour(), 11);
  EXPECT_EQ(GetFixedZoneTimeSeconds(), DateTime(2024, 1, 1, 16).UnixSeconds());
  EXPECT_EQ(GetUtcTodayZeroTimestamp(), DateTime(2024, 1, 1).UnixSeconds());
  EXPECT_EQ(ConvertUTCTimeSecondsToLocalDateTime(0), DateTime(1970, 1, 1, 8));

  struct {
    DateTime fixedZone;
    int week, weekOfYear;
    const char *weekOfMonth, *untilNext;
  } cases[] = {{DateTime(1970, 1, 4), 0, 1, "1970-01-1Week", "0 天 23 小时"},
               {DateTime(1970, 1, 5), 1, 2, "1970-01-1Week", "6 天 23 小时"},
               {DateTime(2024, 1, 7, 23), 2818, 1, "2024-01-1Week", "0 天 0 小时"},
               {DateTime(2024, 1, 8), 2819, 2, "2024-01-2Week", "6 天 23 小时"},
               {DateTime(2024, 3, 29), 2830, 13, "2024-03-5Week", "2 天 23 小时"}};
  for (auto& c : cases) {
    Calendar::Set(c.fixedZone.AddHours(-8).AddSeconds(1), {});
    EXPECT_EQ(GetContinuousWeekFromEpoch(), c.week) << c.fixedZone.ToText();
    EXPECT_EQ(GetCurrentWeekOfYear(), c.weekOfYear) << c.fixedZone.ToText();
    EXPECT_EQ(GetFormattedWeek(), c.weekOfMonth);
    EXPECT_EQ(GetTimeUntilNextWeek(), c.untilNext) << c.fixedZone.ToText();
  }
  EXPECT_EQ(GetDaysBetween("2024-02-28", "2024-03-01"), 2);
  EXPECT_THROW(GetDaysBetween("today", "2024-03-01"), std::invalid_argument);
}
