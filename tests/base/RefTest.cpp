#include <gtest/gtest.h>

#include "base/Ref.h"

namespace {
struct Thing : Referable {
  int value = 7;
};
}  // namespace

TEST(Ref, IsNullAfterItsObjectExpiresEvenIfTheMemoryIsReused) {
  Thing pooled;
  Ref<Thing> first = &pooled;
  EXPECT_EQ(first->value, 7);
  pooled.ExpireRefs();
  Ref<Thing> second = &pooled;
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  EXPECT_FALSE(first == second);
}

TEST(Ref, ANewObjectInAnOldSlotIsNotTheOldOne) {
  Ref<Thing> old;
  {
    Thing gone;
    old = &gone;
  }
  Thing next;
  Ref<Thing> fresh = &next;  // takes the slot of the one that is gone
  EXPECT_FALSE(old);
  EXPECT_TRUE(fresh);
}
