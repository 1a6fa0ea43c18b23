#include <gmock/gmock.h>

#include <map>

#include "game/common/Draws.h"
#include "game/common/WeightedList.h"

using testing::ElementsAre;

namespace {
struct DrawsTest : testing::Test {
  DrawsTest() { SeedRun(7); }
  template <class F>
  std::map<int, int> Count(F&& draw, int times = 6000) {
    std::map<int, int> counts;
    for (int i = 0; i < times; i++) counts[draw()]++;
    return counts;
  }
};
}  // namespace

TEST_F(DrawsTest, WeightsAreSharesOfTheDraws) {
  WeightedList<int> list{{0, 9}, {1, 1}, {2, 2}, {3, 3}};
  auto all = Count([&] { return list.GetRandomItem(); });
  EXPECT_EQ(all.count(9), 0u);
  EXPECT_NEAR(all[1], 1000, 100);
  EXPECT_NEAR(all[2], 2000, 150);
  EXPECT_NEAR(all[3], 3000, 150);

  list.Remove({0, 9});
  auto later = Count([&] { return list.GetRandomItemExcludeFirst(); });
  EXPECT_EQ(later.count(1), 0u);
  EXPECT_NEAR(later[2], 2400, 150);
}

TEST_F(DrawsTest, NothingToDrawGivesTheDefault) {
  WeightedList<int> list;
  EXPECT_EQ(list.GetRandomItem(), 0);
  EXPECT_EQ(list.GetRandomItemExcludeFirst(), 0);
  list.Add({0, 5});
  EXPECT_EQ(list.GetRandomItem(), 0);
  EXPECT_EQ(list.GetRandomItemExcludeFirst(), 5);  // the only one comes whatever its weight
}

TEST_F(DrawsTest, RollsAndPlaces) {
  for (int i = 0; i < 1000; i++) {
    ASSERT_FALSE(Util::Random::RandomRoll(0));
    ASSERT_TRUE(Util::Random::RandomRoll(1));
    Vec3 inside = Util::EngineRandom::InsideUnitCircle(3), on = Util::EngineRandom::OnUnitCircle(3);
    ASSERT_TRUE(inside.y == 0 && inside.Length() <= 3.001f);
    ASSERT_TRUE(on.y == 0 && on.Length() <= 3.001f);
  }
  EXPECT_THAT(Util::Random::Resuffle(std::vector{1, 2, 3}), testing::UnorderedElementsAre(1, 2, 3));
  EXPECT_EQ(Util::EngineRandom::RandomList(std::vector<int>()), 0);
}
