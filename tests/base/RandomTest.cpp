#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "base/Random.h"

TEST(Random, ARunRepeatsFromItsSeed) {
  auto draw = [](uint64_t seed) {
    Util::InitRandom(seed);
    return std::vector<uint32_t>{Util::Random.Next(), Util::EngineRandom.Next(), Util::Random.Next(),
                                 static_cast<uint32_t>(Util::NextSeed())};
  };
  EXPECT_EQ(draw(7), draw(7));
  EXPECT_NE(draw(7), draw(8));
  EXPECT_NE(draw(7)[0], draw(7)[1]);
}

TEST(Random, RangesReachBothEndsEvenly) {
  RandomGenerator random(3);
  int counts[6] = {};
  for (int i = 0; i < 60000; i++) counts[random.Range(-3, 3) + 3]++;
  for (int count : counts) EXPECT_NEAR(count, 10000, 400);
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_LT(random.Range(INT32_MIN, INT32_MAX), INT32_MAX);
  float low = 1, high = 0;
  for (int i = 0; i < 60000; i++) {
    float v = random.Range(2.f, 3.f);
    low = std::min(low, v - 2);
    high = std::max(high, v - 2);
  }
  EXPECT_NEAR(low, 0, 1e-3);
  EXPECT_NEAR(high, 1, 1e-3);
}

TEST(Random, AShufflePutsEachElementFirstEquallyOften) {
  RandomGenerator random(5);
  std::vector<int> firstOf3(3);
  for (int i = 0; i < 30000; i++) {
    std::vector<int> cards{0, 1, 2};
    random.Shuffle(cards);
    firstOf3[cards[0]]++;
  }
  for (int count : firstOf3) EXPECT_NEAR(count, 10000, 400);
}

TEST(Random, PointsFillTheirShapes) {
  RandomGenerator random(9);
  Vec3 sum;
  int inner = 0;
  for (int i = 0; i < 20000; i++) {
    Vec3 p = random.OnSphere();
    EXPECT_NEAR(p.Length(), 1, 1e-4);
    sum += p;
    inner += random.InCircle().Length() < 0.5f;
  }
  EXPECT_LT(sum.Length() / 20000, 0.02f);
  EXPECT_NEAR(inner, 5000, 250);  // half the radius holds a quarter of the area
}

TEST(Random, ChancesAndPlacesKeepTheirBounds) {
  RandomGenerator random(2);
  for (int i = 0; i < 1000; i++) {
    ASSERT_FALSE(random.RandomRoll(0));
    ASSERT_TRUE(random.RandomRoll(1));
    for (Vec3 step : {random.InsideUnitCircle(3), random.OnUnitCircle(3)})
      ASSERT_TRUE(step.y == 0 && step.Length() <= 3.001f);
  }
  EXPECT_EQ(random.RandomList(std::vector<int>()), 0);
}
