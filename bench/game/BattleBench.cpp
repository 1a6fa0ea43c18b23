#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "tests/game/battle/BattleWorld.h"

static int64_t allocations = 0;
void* operator new(size_t size) {
  allocations++;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {
// A step of a wave: enemies crowd round the camp, all actors look for targets, and each of 20 towers hits one.
struct Wave : BattleWorld {
  std::vector<EntityTargetable*> towers;
  explicit Wave(int64_t count) {
    content.Write("Enemy.tree",
                  "- Enemy : TestActor\n  EntityTargetable enemyType=Fighter\n  Walker radius=0.4 speed=2\n");
    Content::Open(content.path);
    Show("Camp");
    for (int i = 0; i < 20; i++) towers.push_back(&Show("Tower", Around(i, 6)));
    for (int i = 0; i < count; i++) {
      EntityTargetable& enemy = Show("Enemy", Around(i, 18 + static_cast<float>(i % 10)));
      enemy.GetNode().Get<Walker>()->Agent().Place(enemy.FootPos());
      enemy.GetNode().Get<Walker>()->Agent().SetDestination(Around(i, 3));
    }
    for (int i = 0; i < 1000; i++) Step();
  }
  void Step() {
    battle.numbers.clear();
    for (EntityTargetable* tower : towers)
      if (!tower->allTargetInRange.empty()) Hit(*tower->allTargetInRange[0], {.Impact = 60, .Attacker = tower});
    RunFrames(1);
  }
  static Vec3 Around(int i, float away) {
    const float angle = static_cast<float>(i) * 2.4f;
    return {std::cos(angle) * away, 0, std::sin(angle) * away};
  }
};

void BattleStep(benchmark::State& state) {
  Wave wave(state.range(0));
  const int64_t before = allocations;
  for (auto _ : state) wave.Step();
  state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(BattleStep)->Arg(0)->Arg(100)->Arg(200)->Arg(400)->Unit(benchmark::kMicrosecond)->Iterations(300);
}  // namespace
