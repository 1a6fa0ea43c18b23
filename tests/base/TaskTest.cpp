#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "base/Log.h"
#include "base/Task.h"
#include "base/Time.h"

namespace {
void Frame(double seconds = 0.02) {
  Time.Advance(seconds);
  TaskLoop::Resume();
}

struct Panel : Referable {
  std::string log;
  Task<> Run() {
    log += "a";
    co_await NextFrame();
    log += "b";
    co_await Delay(0.1);
    log += "c";
  }
  Task<int> Answer() {
    co_await NextFrame();
    co_return 42;
  }
  Task<> Ask(Panel* other) {
    int answer = co_await other->Answer();
    log += std::to_string(answer);
  }
};

Task<> Fail() {
  co_await NextFrame();
  throw std::runtime_error("broken lamp");
}
}  // namespace

TEST(Task, RunsToItsFirstWaitAtOnceAndThenWithTheFrames) {
  Panel panel;
  panel.Run();
  EXPECT_EQ(panel.log, "a");
  Frame();
  EXPECT_EQ(panel.log, "ab");
  Frame(0.05);
  EXPECT_EQ(panel.log, "ab");
  Frame(0.06);
  EXPECT_EQ(panel.log, "abc");
}

TEST(Task, EndsQuietlyWithItsOwner) {
  int errors = Log::ErrorCount();
  Panel pooled;
  pooled.Run();
  pooled.ExpireRefs();  // back in its pool
  pooled.Run();         // and out again: the new life has its own task
  Frame();
  EXPECT_EQ(pooled.log, "aab");
  TaskLoop::Shutdown();
  EXPECT_EQ(pooled.log, "aab");
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST(Task, AnAwaitingTaskThatHasEndedIsNotResumed) {
  Panel asking, answering;
  asking.Ask(&answering);
  asking.ExpireRefs();
  Frame();
  EXPECT_EQ(asking.log, "");
  asking.Ask(&answering);
  Frame();
  EXPECT_EQ(asking.log, "42");
}

TEST(Task, ACancellationEndsItsTasks) {
  static std::string log;
  log.clear();
  auto load = [](Cancellation* loading, const char* text) -> Task<> {
    co_await CancelWith(loading);
    co_await NextFrame();
    log += text;
  };
  Cancellation loading;
  load(&loading, "old");
  loading.Cancel();
  load(&loading, "new");
  Frame();
  EXPECT_EQ(log, "new");
}

TEST(Task, AFailureReachesTheAwaitingTaskOrElseTheLog) {
  static std::string caught;
  caught.clear();
  auto await = []() -> Task<> {
    try {
      co_await Fail();
    } catch (const std::exception& e) {
      caught = e.what();
    }
  };
  int errors = Log::ErrorCount();
  await();
  Frame();
  EXPECT_EQ(caught, "broken lamp");
  EXPECT_EQ(Log::ErrorCount(), errors);
  Fail();
  Frame();
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
}

TEST(Task, GameTimeStandsStillWhilePausedAndRealTimeDoesNot) {
  static std::string log;
  log.clear();
  auto wait = [](bool real) -> Task<> {
    if (real)
      co_await DelayReal(0.05);
    else
      co_await Delay(0.05);
    log += real ? "real " : "game ";
  };
  Time.paused = true;
  wait(false);
  wait(true);
  for (int i = 0; i < 5; i++) Frame();
  EXPECT_EQ(log, "real ");
  Time.paused = false;
  for (int i = 0; i < 5; i++) Frame();
  EXPECT_EQ(log, "real game ");
}
