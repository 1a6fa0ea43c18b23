#include <benchmark/benchmark.h>

#include "base/Json.h"

// 3,000 owned items. For a save, the main thread writes their text as SaveToText does; the worker does the rest.
namespace {
struct Count {
  int v = 1;
  RECORD(Count, v)
};
struct Item {
  int itemId = 0, refItemId = 0;
  Count count;
  bool isLocked = false;
  int lv = 1, breakLv = 0;
  std::vector<std::vector<Json>> affixes;
  std::vector<std::string> pools;
  static constexpr SavedAs Saved[] = {{"itemId", "id"},  {"refItemId", "ref"},
                                      {"count", "c"},    {"isLocked", "isLocked", SavedAs::UnlessEmpty},
                                      {"affixes", "ra"}, {"pools", "rp"}};
  RECORD(Item, itemId, refItemId, count, isLocked, lv, breakLv, affixes, pools)
};

OrderedMap<int, Item> Items() {
  OrderedMap<int, Item> items;
  for (int i = 0; i < 3000; i++)
    items[i] = {
        .itemId = i, .refItemId = 23100110, .affixes = {{"critRate", 0.05}, {"atk", 12.5, 3}}, .pools = {"a", "b"}};
  return items;
}

void SaveToJson(benchmark::State& state) {
  auto items = Items();
  for (auto _ : state) benchmark::DoNotOptimize(ToJson(items));
}
void SaveToText(benchmark::State& state) {
  auto items = Items();
  for (auto _ : state) benchmark::DoNotOptimize(WriteJson(items));
}
void LoadFromText(benchmark::State& state) {
  std::string text = ToJson(Items()).Write();
  for (auto _ : state) benchmark::DoNotOptimize(FromJson<OrderedMap<int, Item>>(Json::Parse(text)));
}
}  // namespace
BENCHMARK(SaveToJson)->Unit(benchmark::kMillisecond);
BENCHMARK(SaveToText)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadFromText)->Unit(benchmark::kMillisecond);
