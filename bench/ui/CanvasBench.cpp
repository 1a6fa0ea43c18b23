#include <benchmark/benchmark.h>

#include "engine/World.h"
#include "ui/Canvas.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/Layouts.h"
#include "ui/VirtualList.h"

namespace {
RectTransform& Add(const char* name, Node* parent, Vec2 at, Vec2 size) {
  RectTransform& rect = RectTransform::Of(*World::Create(name, parent));
  rect.SetAnchor({{0, 0}, {0, 0}, {0, 0}});
  rect.SetAt(at);
  rect.SetSize(size);
  return rect;
}

// 300 groups of 13 nodes, as cells have them, in a grid: 3,900 nodes, all on the screen.
Node* ManyNodes() {
  Node* window = World::Create("window", &Canvas::LayerNode(CanvasLayer::UI));
  window->Add<GridLayout>()->cell = {90, 70};
  for (int i = 0; i < 300; i++) {
    Node* cell = World::Create("cell", window);
    cell->Add<Box>();
    for (float part = 0; part < 12; part++) Add("part", cell, {part * 5, part * 3}, {20, 20}).GetNode().Add<Box>();
  }
  return window;
}

void PaintManyNodes(benchmark::State& state) {
  World::Reset();
  Canvas::Reset();
  ManyNodes();
  DrawList list;
  Canvas::Paint(list);
  for (auto _ : state) Canvas::Paint(list);
  state.counters["items"] = static_cast<double>(list.items.size());
}
BENCHMARK(PaintManyNodes)->Unit(benchmark::kMicrosecond);

// Every rectangle changes its size.
void LayOutManyNodes(benchmark::State& state) {
  World::Reset();
  Canvas::Reset();
  auto* grid = ManyNodes()->Get<GridLayout>();
  Canvas::LayoutNow();
  for (auto _ : state) {
    grid->cell.x = grid->cell.x == 90 ? 80 : 90;
    for (RectTransform* cell : grid->GetRect().Children())
      for (RectTransform* part : cell->Children()) part->SetSize({grid->cell.x, 20});
    Canvas::LayoutNow();
  }
}
BENCHMARK(LayOutManyNodes)->Unit(benchmark::kMicrosecond);

// A frame of a list of 1,000 cells that moves by half a row, 12 parts and a number in each cell.
void ScrollThousandCells(benchmark::State& state) {
  World::Reset();
  Canvas::Reset();
  Node* window = World::Create("window", &Canvas::LayerNode(CanvasLayer::UI));
  window->Add<Mask>();
  auto* view = window->Add<ScrollView>();
  view->content = &Add("content", window, {}, {});
  Node* cell = World::Create("cell", window);
  for (float part = 0; part < 12; part++) Add("part", cell, {part * 5, part * 3}, {20, 20}).GetNode().Add<Box>();
  World::Create("count", cell)->Add<Label>();
  auto* list = window->Add<VirtualList>();
  list->cell = cell;
  list->cellSize = {140, 140};
  list->columns = 8;
  cell->SetActive(false);
  list->Show(1000, [](Node& shown, int index) { shown.Find("count")->Get<Label>()->SetText(std::to_string(index)); });
  DrawList drawn;
  float offset = 0;
  for (auto _ : state) {
    offset = offset > 15000 ? 0 : offset + 70;
    view->SetOffset({0, offset});
    list->LateUpdate();
    Canvas::Paint(drawn);
  }
  state.counters["items"] = static_cast<double>(drawn.items.size());
}
BENCHMARK(ScrollThousandCells)->Unit(benchmark::kMicrosecond);
}  // namespace
