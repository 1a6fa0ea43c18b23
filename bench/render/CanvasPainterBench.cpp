#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/Content.h"
#include "engine/Node.h"
#include "framework/FrameLoop.h"
#include "render/CanvasPainter.h"
#include "render/Gl.h"
#include "render/Screen.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/VirtualList.h"

namespace {
// A full window of 1280x720 with a list of 1,000 cells, from its nodes to the last pixel. The argument is how far the
// list moves in each frame: 0 is a settled window.
void DrawBag(benchmark::State& state) {
  Content::Open(SOURCE_FOLDER "/content");
  FrameLoop::Reset();
  Screen screen({.isHidden = true, .waitsForDisplay = false});
  Canvas::SetScreen({static_cast<float>(screen.Width()), static_cast<float>(screen.Height())});
  Node* window = Content::Spawn("GalleryBag", &Canvas::LayerNode(CanvasLayer::UI));
  auto* list = window->GetInChildren<VirtualList>();
  auto* view = list->GetNode().Get<ScrollView>();
  list->Show(1000, [](Node& cell, int index) {
    cell.Find("ground")->Get<Image>()->SetSprite(fmt::format("itemBg_Tire{}", index % 6 + 1));
    cell.Find("icon")->Get<Image>()->SetSprite(index % 2 ? "axe" : "ring");
    cell.Find("count")->Get<Label>()->SetText(fmt::format("+{}", index));
  });
  for (int i = 0; i < 60; ++i) {  // until the window has faded in
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
  }
  PageTextures pages;
  CanvasPainter painter(pages);
  DrawList drawn;
  float offset = 0;
  for (auto _ : state) {
    offset = offset > 30000 ? 0 : offset + static_cast<float>(state.range(0));
    view->SetOffset({0, offset});
    list->LateUpdate();
    Canvas::Paint(drawn);
    painter.Draw(drawn, screen.Width(), screen.Height(), [](int) { return 0u; });
    uint8_t pixel[4];
    Gl::ReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);  // waits until everything is drawn
  }
  state.counters["items"] = static_cast<double>(drawn.items.size());
  FrameLoop::Reset();
}
}  // namespace
BENCHMARK(DrawBag)->Arg(0)->Arg(24)->Unit(benchmark::kMillisecond)->UseRealTime();
