#include <benchmark/benchmark.h>

#include "engine/Content.h"
#include "framework/EntityModule.h"
#include "framework/FrameLoop.h"

namespace {
struct Bullet : EntityLogic {
  float age = 0;
  void OnUpdate(float elapsed, float) override { age += elapsed; }
};

// A frame with 1,000 entities. The argument is how many of them are replaced: 6 in a busy battle at 50 FPS.
void EntityFrame(benchmark::State& state) {
  Content::Open(SOURCE_FOLDER "/bench/content");
  int lastId = 0;
  auto show = [&] { EntityModule::ShowEntity<Bullet>({.id = ++lastId, .assetName = "BenchBullet"}); };
  std::vector<EntityLogic*> living;
  Subscription arrivals = ShowEntitySuccess.Add([&](EntityLogic& e) { living.push_back(&e); });
  for (int i = 0; i < 1000; i++) show();
  EntityModule::Update();
  size_t oldest = 0;
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(0); i++) {
      EntityModule::HideEntity(*living[oldest]);
      living[oldest] = living.back();
      living.pop_back();
      oldest = (oldest + 7) % living.size();
      show();
    }
    EntityModule::Update();
    EntityModule::Recycle();
  }
  FrameLoop::Reset();
}
BENCHMARK(EntityFrame)->Arg(0)->Arg(6)->Unit(benchmark::kMicrosecond);

void SendEvent(benchmark::State& state) {
  Event<int> event("event");
  int sum = 0;
  std::vector<Subscription> listeners;
  for (int64_t i = 0; i < state.range(0); i++) listeners.push_back(event.Add([&](int n) { sum += n; }));
  for (auto _ : state) event.Send(1);
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(SendEvent)->Arg(1)->Arg(100);
}  // namespace
