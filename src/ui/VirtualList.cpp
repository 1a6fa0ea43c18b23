#include "ui/VirtualList.h"

#include "engine/Content.h"
#include "engine/World.h"

REGISTER(Component, VirtualList);

std::string VirtualList::Missing() const {
  return cellTree.empty() || Content::Has(cellTree) ? "" : "tree '" + cellTree + "'";
}

void VirtualList::Created() {
  view = GetNode().Get<ScrollView>();
  if (cell) cell->SetActive(false);
}

void VirtualList::Show(int newCount, Fill newFill) {
  count = newCount;
  fill = std::move(newFill);
  if (view) Flow();
  Refresh();
}

void VirtualList::Flow() {
  width = view->ViewSize().x;
  for (Cell& c : cells) {
    if (!c.node || c.index < 0) continue;
    Rect place = PlaceOf(c.index);
    RectTransform::Of(*c.node).SetAt({place.x, place.y});
    RectTransform::Of(*c.node).SetSize({place.w, place.h});
  }
  if (!view->content) return;
  view->content->SetAnchor({{0, 0}, {1, 0}, {0, 0}});
  view->content->SetSize({0, count ? PlaceOf(count - 1).Bottom() + padding.bottom : 0});
}

void VirtualList::Refresh() {
  for (Cell& c : cells) {
    c.index = -1;
    if (c.node) c.node->SetActive(false);
  }
  LateUpdate();
}

Node* VirtualList::CellOf(int index) const {
  for (const Cell& c : cells)
    if (c.index == index) return c.node.Get();
  return nullptr;
}

int VirtualList::ColumnCount() const {
  if (columns > 0 || !view) return std::max(columns, 1);
  float width = view->ViewSize().x - padding.Sum().x + spacing.x;
  return std::max(1, FloorToInt(width / std::max(cellSize.x + spacing.x, 1.f)));
}

Rect VirtualList::PlaceOf(int index) const {
  int across = ColumnCount();
  Vec2 step = cellSize + spacing, first = padding.Start();
  if (spread && view) {
    float room = view->ViewSize().x - padding.Sum().x + spacing.x;
    first.x += (room / static_cast<float>(across) - step.x) / 2;
    step.x = room / static_cast<float>(across);
  }
  Vec2 at = first + step * Vec2{static_cast<float>(index % across), static_cast<float>(index / across)};
  return {at.x, at.y, cellSize.x > 0 || !view ? cellSize.x : view->ViewSize().x - padding.Sum().x, cellSize.y};
}

void VirtualList::ScrollTo(int index) {
  if (!view) return;
  Rect place = PlaceOf(index);
  float top = view->Offset().y, height = view->ViewSize().y;
  view->Stop();
  view->SetOffset({0, std::clamp(top, place.Bottom() + padding.bottom - height, place.y - padding.top)});
  LateUpdate();
}

void VirtualList::LateUpdate() {
  if (!view || !fill) return;
  if (view->ViewSize().x != width) Flow();
  int across = ColumnCount();
  float step = std::max(cellSize.y + spacing.y, 1.f), top = view->Offset().y - padding.top;
  int first = std::max(0, FloorToInt(top / step)) * across;
  int end = std::min(count, (FloorToInt((top + view->ViewSize().y) / step) + 1) * across);
  for (int index = first; index < end; index++)
    if (!CellOf(index)) ShowCell(index, first, end);
}

void VirtualList::ShowCell(int index, int first, int end) {
  Cell* free = nullptr;
  for (Cell& c : cells)
    if (!free && (c.index < first || c.index >= end || !c.node)) free = &c;
  if (!free) free = &cells.emplace_back();
  if (!free->node) free->node = MakeCell();
  if (!free->node) return;
  free->index = index;
  Node& node = *free->node;
  Rect place = PlaceOf(index);
  RectTransform::Of(node).SetAt({place.x, place.y});
  RectTransform::Of(node).SetSize({place.w, place.h});
  node.SetActive(true);
  Guarded("list cell", [&] { fill(node, index); });
}

Node* VirtualList::MakeCell() {
  Node* parent = view->content ? &view->content->GetNode() : nullptr;
  Node* made = cell ? cell->Copy(parent) : Content::Spawn(cellTree, parent);
  if (!made) return nullptr;
  RectTransform::Of(*made).SetAnchor({{0, 0}, {0, 0}, {0, 0}});
  return made;
}
