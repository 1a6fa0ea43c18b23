#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "base/CallbackList.h"

namespace {
struct Actor : Referable {
  std::string log;
  void Hurt(int damage) { log += std::to_string(damage); }
};
}  // namespace

TEST(CallbackList, SubscribersRemovedDuringACallAreSkippedAndNewOnesWaitForTheNext) {
  CallbackList<int> list;
  Actor removed, hidden, joined, last;
  Subscription dropped;
  Subscription first = list.Add([&](int) {
    list.Remove<&Actor::Hurt>(&removed);
    hidden.ExpireRefs();
    dropped = {};
    for (int i = 0; i < 50; i++) list.Add<&Actor::Hurt>(&joined);  // the list grows while its callback runs
    first = {};
  });
  list.Add<&Actor::Hurt>(&removed);
  list.Add<&Actor::Hurt>(&hidden);
  dropped = list.Add([&](int) { last.log += "dropped"; });
  list.Add<&Actor::Hurt>(&last);
  list.Call(1);
  EXPECT_EQ(removed.log + hidden.log + joined.log + last.log, "1");
  list.Call(2);
  EXPECT_EQ(joined.log, std::string(50, '2'));
  EXPECT_EQ(last.log, "12");
}

TEST(CallbackList, ACallWithinACallReachesAllInOrder) {
  CallbackList<int> list;
  std::string log;
  Subscription a = list.Add([&](int depth) {
    log += "a";
    if (depth > 0) list.Call(depth - 1);
  });
  Subscription b = list.Add([&](int) { log += "b"; });
  list.Call(2);
  EXPECT_EQ(log, "aaabbb");
}

TEST(CallbackList, AFailingCallbackDoesNotStopTheOthers) {
  int errors = Log::ErrorCount();
  CallbackList<> list("lamp");
  int calls = 0;
  Subscription broken = list.Add([] { throw std::runtime_error("broken"); });
  Subscription sound = list.Add([&] { calls++; });
  list.Call();
  list.Call();
  EXPECT_EQ(calls, 2);
  EXPECT_EQ(Log::ErrorCount(), errors + 2);
}

TEST(CallbackList, ASubscriptionMayOutliveTheList) {
  Subscription subscription;
  {
    CallbackList<> list;
    subscription = list.Add([] {});
  }
  subscription = {};
}
