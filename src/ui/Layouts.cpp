#include "ui/Layouts.h"

#include <algorithm>
#include <limits>

REGISTER(Component, RowLayout);
REGISTER(Component, ColumnLayout);
REGISTER(Component, GridLayout);
REGISTER(Component, FitContent);
REGISTER(Component, LayoutElement);
REGISTER(Component, CoverPlace);
REGISTER(Component, ZoomToPlace);

namespace {
const LayoutElement* ElementOf(RectTransform& child) {
  for (CanvasPart* part : child.Parts())
    if (auto* element = dynamic_cast<LayoutElement*>(part)) return element->IsEnabled() ? element : nullptr;
  return nullptr;
}

// Calls f(child, element) for the children that take part; `element` may be null.
template <class F>
void EachMember(RectTransform& group, F&& f) {
  for (RectTransform* child : group.Children()) {
    if (!child->GetNode().IsActive()) continue;
    const LayoutElement* element = ElementOf(*child);
    if (!element || !element->ignored) f(*child, element);
  }
}

void PlaceIgnored(RectTransform& group) {
  for (RectTransform* child : group.Children()) {
    const LayoutElement* element = child->GetNode().IsActive() ? ElementOf(*child) : nullptr;
    if (element && element->ignored) child->PlaceByAnchor();
  }
}

// Rows are columns with the axes exchanged.
float Along(bool isRow, Vec2 v) { return isRow ? v.x : v.y; }
float Across(bool isRow, Vec2 v) { return isRow ? v.y : v.x; }
}  // namespace

Vec2 StackLayout::Preferred(float width) {
  float length = -spacing, breadth = 0;
  EachMember(GetRect(), [&](RectTransform& child, const LayoutElement*) {
    Vec2 wanted = child.Wanted(width - padding.Sum().x, stretch && !isRow);
    length += Along(isRow, wanted) + spacing;
    breadth = std::max(breadth, Across(isRow, wanted));
  });
  length = std::max(length, 0.f);
  return (isRow ? Vec2{length, breadth} : Vec2{breadth, length}) + padding.Sum();
}

bool StackLayout::Arrange() {
  RectTransform& rect = GetRect();
  Vec2 inner = Vec2{rect.LaidRect().w, rect.LaidRect().h} - padding.Sum();
  float spare = Along(isRow, inner) + spacing, shares = 0;
  EachMember(rect, [&](RectTransform& child, const LayoutElement* element) {
    child.given = child.Wanted(inner.x, stretch && !isRow);
    if (stretch && isRow) child.given.y = inner.y;
    spare -= Along(isRow, child.given) + spacing;
    if (element) shares += Along(isRow, element->flexible);
  });
  float at = Along(isRow, padding.Start());
  if (!shares) at += spare * Along(isRow, align);
  EachMember(rect, [&](RectTransform& child, const LayoutElement* element) {
    float length = Along(isRow, child.given), breadth = Across(isRow, child.given);
    if (element && shares) length += std::max(spare, 0.f) * Along(isRow, element->flexible) / shares;
    float beside = Across(isRow, padding.Start()) + (Across(isRow, inner) - breadth) * Across(isRow, align);
    child.Place(isRow ? Rect{at, beside, length, breadth} : Rect{beside, at, breadth, length});
    at += length + spacing;
  });
  PlaceIgnored(rect);
  return true;
}

int GridLayout::ColumnsIn(float width) const {
  if (columns > 0) return columns;
  float step = cell.x + spacing.x;
  return step > 0 ? std::max(1, FloorToInt((width - padding.Sum().x + spacing.x) / step)) : 1;
}

Vec2 GridLayout::Preferred(float width) {
  int count = 0;
  EachMember(GetRect(), [&](RectTransform&, const LayoutElement*) { count++; });
  int across = std::min(ColumnsIn(width), count), rows = count ? (count + across - 1) / across : 0;
  Vec2 cells{static_cast<float>(across), static_cast<float>(rows)};
  return cells * (cell + spacing) - (count ? spacing : Vec2{}) + padding.Sum();
}

bool GridLayout::Arrange() {
  RectTransform& rect = GetRect();
  Vec2 size{rect.LaidRect().w, rect.LaidRect().h}, step = cell + spacing;
  int across = ColumnsIn(size.x), index = 0;
  Vec2 from = padding.Start() + (size - Preferred(size.x)) * align;
  if (stretch) {
    from.x = padding.Start().x;
    step.x = (size.x - padding.Sum().x + spacing.x) / static_cast<float>(across);
  }
  EachMember(rect, [&](RectTransform& child, const LayoutElement*) {
    Vec2 at = from + step * Vec2{static_cast<float>(index % across), static_cast<float>(index / across)};
    child.Place({at.x, at.y, step.x - spacing.x, cell.y});
    index++;
  });
  PlaceIgnored(rect);
  return true;
}

void FitContent::Fit(Vec2& size) {
  if (width) size.x = GetRect().Preferred(std::numeric_limits<float>::max()).x;
  if (height) size.y = GetRect().Preferred(size.x).y;
}

void LayoutElement::Fit(Vec2& size) {
  if (preferred.x) size.x = preferred.x;
  if (preferred.y) size.y = preferred.y;
  size = {std::max(size.x, least.x), std::max(size.y, least.y)};
}

void CoverPlace::Fit(Vec2& size) {
  if (size.x > size.y * shape)
    size.y = size.x / shape;
  else
    size.x = size.y * shape;
}

void ZoomToPlace::Fit(Vec2& size) {
  const float zoom = std::min(size.x / content.x, size.y / content.y);
  GetNode().SetScale({zoom, zoom, zoom});
  size = content;
}
