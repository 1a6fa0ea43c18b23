#include <gtest/gtest.h>

#include <stdexcept>

#include "base/Log.h"
#include "base/Time.h"
#include "framework/FrameLoop.h"
#include "framework/RecyclePool.h"

namespace {
struct Hit : Recyclable {
  int damage = 0;
  bool isBroken = false;
  void Clear() override {
    if (isBroken) throw std::runtime_error("stuck");
    damage = 0;
  }
};
struct RecyclePoolTest : testing::Test {
  ~RecyclePoolTest() override { FrameLoop::Reset(); }
};
}  // namespace

TEST_F(RecyclePoolTest, ARecordComesBackClearedAndOldReferencesReadNone) {
  Pooled<Hit> hit = RecyclePool::Take<Hit>();
  hit->damage = 5;
  Hit* address = hit.get();
  Ref<Hit> old = address;
  hit = nullptr;
  EXPECT_FALSE(old);
  Pooled<Hit> next = RecyclePool::Take<Hit>();
  EXPECT_EQ(next.get(), address);
  EXPECT_EQ(next->damage, 0);
  EXPECT_FALSE(old);
}

TEST_F(RecyclePoolTest, ASecondReturnIsRefusedSoThatNoTwoShareARecord) {
  int errors = Log::ErrorCount();
  Hit* hit = RecyclePool::Take<Hit>().release();
  RecyclePool::Release(hit);
  RecyclePool::Release(hit);
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
  Pooled<Hit> one = RecyclePool::Take<Hit>(), two = RecyclePool::Take<Hit>();
  EXPECT_NE(one, two);
}

TEST_F(RecyclePoolTest, ALateReturnLeavesTheRecordReadableForItsTime) {
  Pooled<Hit> hit = RecyclePool::Take<Hit>();
  Ref<Hit> label = hit.get();
  RecyclePool::ReleaseLater(std::move(hit), 0.5f);
  Time.paused = true;  // real time
  FrameLoop::Run(0.4);
  EXPECT_TRUE(label);
  FrameLoop::Run(0.2);
  EXPECT_FALSE(label);
}

TEST_F(RecyclePoolTest, AHalfClearedRecordIsNeverUsedAgain) {
  Hit* broken = RecyclePool::Take<Hit>().release();
  broken->isBroken = true;
  EXPECT_THROW(RecyclePool::Release(broken), std::runtime_error);
  EXPECT_NE(RecyclePool::Take<Hit>().get(), broken);
  delete broken;
}
