#include <gmock/gmock.h>

#include <map>

#include "base/Random.h"
#include "game/common/WeightedList.h"

namespace {
struct WeightedListTest : testing::Test {
  WeightedListTest() { Util::InitRandom(7); }
  template <class F>
  std::map<int, int> Count(F&& draw, int times = 6000) {
    std::map<int, int> counts;
    for (int i = 0; i < times; i++) counts[draw()]++;
    return counts;
  }
};
}  // namespace

TEST_F(WeightedListTest, WeightsAreSharesOfTheDraws) {
  WeightedList<int> list{{0, 9}, {1, 1}, {2, 2}, {3, 3}};
  auto all = Count([&] { return list.GetRandomItem(); });
  EXPECT_EQ(all.count(9), 0u);
  EXPECT_NEAR(all[1], 1000, 100);
  EXPECT_NEAR(all[2], 2000, 150);
  EXPECT_NEAR(all[3], 3000, 150);
  EXPECT_EQ(list.CalcItemProbability({2, 2}), 2 / 6.f);
  EXPECT_EQ(list.CalcItemProbability({3, 2}), 0);  // no such entry

  list.Remove({0, 9});
  auto later = Count([&] { return list.GetRandomItemExcludeFirst(); });
  EXPECT_EQ(later.count(1), 0u);
  EXPECT_NEAR(later[2], 2400, 150);
}

TEST_F(WeightedListTest, NothingToDrawGivesTheDefault) {
  WeightedList<int> list;
  EXPECT_EQ(list.GetRandomItem(), 0);
  EXPECT_EQ(list.GetRandomItemExcludeFirst(), 0);
  list.Add({0, 5});
  EXPECT_EQ(list.GetRandomItem(), 0);
  EXPECT_EQ(list.GetRandomItemExcludeFirst(), 5);  // the only one comes whatever its weight
}

TEST_F(WeightedListTest, SeveralDrawsAreDifferentEntries) {
  using testing::ElementsAre;
  WeightedList<int> list{{10, 1}, {0, 2}, {0, 3}};
  EXPECT_THAT(list.GetRandomItems(2), ElementsAre(1, 2));  // the second draw falls through to the next
  EXPECT_THAT(list.GetRandomItems(3), ElementsAre(1, 2, 3));
  WeightedList<int> hidden{{0, 1}, {0, 2}, {5, 3}};
  EXPECT_THAT(hidden.GetRandomItems(2), ElementsAre(3));  // what no draw can reach is not waited for
}
