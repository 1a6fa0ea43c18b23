#include <benchmark/benchmark.h>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "framework/FrameLoop.h"

namespace {
// One frame of so many walking fighters; the second argument is whether their figures are posed.
void AnimateFighters(benchmark::State& state) {
  Content::Open(SOURCE_FOLDER "/content");
  Animator::hasRenderer = state.range(1) != 0;
  for (int i = 0; i < state.range(0); i++) {
    Node* node = World::Create("fighter");
    node->SetActive(false);
    node->Add<Model>()->figure = "Enemy_Pillowfoot";
    auto* animator = node->Add<Animator>();
    animator->clips = "Moves_Basic";
    animator->SetBool("Move", true);
    node->SetActive(true);
  }
  World::Start();
  Time.Advance(0.02);
  for (auto _ : state) {
    World::FixedUpdate();
    World::Update();
  }
  Animator::hasRenderer = false;
  FrameLoop::Reset();
}
}  // namespace
BENCHMARK(AnimateFighters)->Args({200, 0})->Args({200, 1})->Args({1000, 0})->Unit(benchmark::kMicrosecond);
