#include <gtest/gtest.h>

#include "framework/Event.h"
#include "framework/FrameLoop.h"

namespace {
Event<> ChestChange{"ChestChange"};
Event<int> ChestChangeByLevel{"ChestChange"};  // the same event with another payload

struct Panel : Referable {
  int changes = 0, level = 0;
  void Change() { changes++; }
  void ChangeLevel(int to) { level = to; }
};
}  // namespace

TEST(Event, AMethodCannotSubscribeTwice) {
  std::string fatal;
  Log::Listener log([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Fatal) fatal += text;
  });
  Panel panel;
  ChestChange.Add<&Panel::Change>(&panel);
  ChestChange.Add<&Panel::Change>(&panel);
  EXPECT_EQ(fatal, "Repeated Add Handler");
  ChestChange.Send();
  EXPECT_EQ(panel.changes, 1);
  ChestChange.Remove<&Panel::Change>(&panel);
  ChestChange.Add<&Panel::Change>(&panel);
  ChestChange.Send();
  EXPECT_EQ(panel.changes, 2);
  EXPECT_EQ(fatal, "Repeated Add Handler");
}

TEST(Event, ANewGameStartsWithoutSubscribers) {
  Panel panel;
  ChestChangeByLevel.Add<&Panel::ChangeLevel>(&panel);
  ChestChangeByLevel.Send(3);
  FrameLoop::Reset();
  ChestChangeByLevel.Send(4);
  EXPECT_EQ(panel.level, 3);
}
