#include <gtest/gtest.h>

#include "base/OrderedMap.h"

namespace {
std::string Keys(const OrderedMap<std::string, int>& map) {
  std::string out;
  for (const auto& [key, value] : map) out += key + " ";
  return out;
}
}  // namespace

// Small maps are searched, large ones have an index: both must behave alike, also across copies and moves.
TEST(OrderedMap, KeepsTheOrderOfItsKeysAtEverySize) {
  for (int size : {5, 100}) {
    OrderedMap<std::string, int> map;
    for (int i = 0; i < size; i++) map["key" + std::to_string(size - i)] = i;
    int& first = map["key" + std::to_string(size)];
    EXPECT_TRUE(map.Erase("key2"));
    EXPECT_FALSE(map.Erase("key2"));
    map["key2"] = -1;
    first = 42;
    OrderedMap<std::string, int> copy = map, moved = std::move(map);
    EXPECT_EQ(copy, moved);
    copy["key1"] = 7;
    EXPECT_EQ(*moved.Find("key1"), size - 1);
    EXPECT_EQ(moved.Get("key" + std::to_string(size)), 42);
    EXPECT_EQ(moved.Get("none", 9), 9);
    EXPECT_TRUE(Keys(moved).ends_with("key3 key1 key2 "));
    EXPECT_EQ(moved.size(), static_cast<size_t>(size));
  }
}

TEST(OrderedMap, ASetHoldsEachValueOnce) {
  OrderedSet<int> set{3, 1, 3};
  EXPECT_FALSE(set.Add(1));
  EXPECT_TRUE(set.Add(2));
  EXPECT_TRUE(set.Erase(3));
  EXPECT_EQ(std::vector<int>(set.begin(), set.end()), (std::vector<int>{1, 2}));
}
