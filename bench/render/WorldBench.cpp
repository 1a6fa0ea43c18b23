#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <cmath>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "engine/visual/Ground.h"
#include "engine/visual/Model.h"
#include "engine/visual/Paint.h"
#include "framework/FrameLoop.h"
#include "render/Screen.h"
#include "render/WorldRenderer.h"

namespace {
const char* Fighters[] = {"Enemy_Pillowfoot", "Enemy_Slipperdash", "Enemy_Yawnpipe", "Enemy_Lampmoth",
                          "Enemy_Undertuck",  "Enemy_Lullabell",   "TestPlayer",     "Tower_Bow"};

// Moving fighters, all in view.
void AddFighters(int count) {
  for (int i = 0; i < count; i++) {
    Node* node = World::Create("fighter");
    float angle = static_cast<float>(i) * 2.4f,
          distance = 9 * std::sqrt(static_cast<float>(i) / static_cast<float>(count));
    node->SetPosition({std::sin(angle) * distance * 1.4f, 0, std::cos(angle) * distance});
    auto* model = node->Add<Model>();
    model->figure = Fighters[i % 8];
    if (model->figure.starts_with("Enemy")) model->seenThrough = .6f;  // as in a battle
    node->Add<WorldBar>()->fill = .5f;
  }
}

void FillWorld(int count) {
  Content::Open(SOURCE_FOLDER "/content");
  World::Create("meadow")->Add<Meadow>();
  Node* eye = World::Create("camera");
  eye->Add<Camera>();
  eye->SetRotation(Quat::FromEuler({50, 0, 0}));
  eye->SetPosition(eye->Rotation().Forward() * -30.5f);
  AddFighters(count);
}

void Animate(float time) {
  for (Component* c : World::Running<Model>()) {
    auto& model = static_cast<Model&>(*c);
    float phase = time * 6 + static_cast<float>(model.InstanceId());
    model.Group("")->move.y = .16f * std::fabs(std::sin(phase));
    if (Pose* head = model.Group("head")) head->turn.x = 6 * std::sin(phase);
  }
}

// Frames of 1280x720 with shadows and ink lines; the argument is the number of moving fighters, all in view.
void DrawFighters(benchmark::State& state) {
  Screen screen({.isHidden = true, .waitsForDisplay = false});
  PageTextures pages;
  WorldRenderer renderer(pages, {.samples = 1, .shadowSize = 1024, .hasSoftShadows = false, .hasSmoothFigures = false});
  FillWorld(static_cast<int>(state.range(0)));
  float time = 0;
  for (auto _ : state) {
    Animate(time += .016f);
    renderer.Draw(screen.Width(), screen.Height());
    screen.Present();
  }
  FrameLoop::Reset();
}

// A stage with 60 fighters, with the settings for machines without a graphics card. The arguments are chapter and
// stage.
void DrawStage(benchmark::State& state) {
  Content::Open(SOURCE_FOLDER "/content");
  PictureQuality = {.samples = 1, .shadowSize = 1024, .hasSoftShadows = false, .hasSmoothFigures = false};
  Screen screen({.isHidden = true, .waitsForDisplay = false});
  PageTextures pages;
  WorldRenderer renderer(pages);
  Content::LoadScene(fmt::format("Stage_{}_{}", state.range(0), state.range(1)));
  AddFighters(60);
  auto drawFrame = [&] {
    FrameLoop::Run(1 / 60.0);
    Animate(static_cast<float>(Time.game));
    renderer.Draw(screen.Width(), screen.Height());
    screen.Present();
    FrameLoop::End();
  };
  drawFrame();  // the first one builds meshes and shaders
  for (auto _ : state) drawFrame();
  FrameLoop::Reset();
  PictureQuality = {};
}
}  // namespace
BENCHMARK(DrawStage)
    ->ArgsProduct({benchmark::CreateDenseRange(1, 7, 1), {1, 2, 3}})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()  // the work of all cores, without that of other programs
    ->UseRealTime();
BENCHMARK(DrawFighters)->Arg(0)->Arg(60)->Arg(600)->Unit(benchmark::kMillisecond)->UseRealTime();
