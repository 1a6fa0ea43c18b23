#include "ui/RectTransform.h"

#include <fmt/format.h>

#include <algorithm>

#include "ui/Canvas.h"

// ---- Text forms

namespace {
struct NamedAnchor {
  std::string_view name;
  Anchor anchor;
};
constexpr NamedAnchor Anchors[] = {
    {"topLeft", {{0, 0}, {0, 0}, {0, 0}}},
    {"top", {{0.5f, 0}, {0.5f, 0}, {0.5f, 0}}},
    {"topRight", {{1, 0}, {1, 0}, {1, 0}}},
    {"left", {{0, 0.5f}, {0, 0.5f}, {0, 0.5f}}},
    {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}, {1, 0.5f}}},
    {"bottomLeft", {{0, 1}, {0, 1}, {0, 1}}},
    {"bottom", {{0.5f, 1}, {0.5f, 1}, {0.5f, 1}}},
    {"bottomRight", {{1, 1}, {1, 1}, {1, 1}}},
    {"fill", {{0, 0}, {1, 1}, {0.5f, 0.5f}}},
    {"fillTop", {{0, 0}, {1, 0}, {0.5f, 0}}},
    {"fillBottom", {{0, 1}, {1, 1}, {0.5f, 1}}},
    {"fillLeft", {{0, 0}, {0, 1}, {0, 0.5f}}},
    {"fillRight", {{1, 0}, {1, 1}, {1, 0.5f}}},
    {"fillRow", {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}}},
    {"fillColumn", {{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}}},
};

std::vector<float> Numbers(std::string_view text) {
  if (text.starts_with('(')) text = Inside(text, '(', ')');
  std::vector<float> numbers;
  while (!text.empty()) numbers.push_back(ReadText<float>(NextPart(text, ',')));
  return numbers;
}
}  // namespace

constinit const Anchor Anchor::Fill{{0, 0}, {1, 1}, {0.5f, 0.5f}};

bool Anchor::FromText(std::string_view text, Anchor& anchor) {
  for (const NamedAnchor& known : Anchors)
    if (known.name == text) {
      anchor = known.anchor;
      return true;
    }
  if (!text.starts_with('(')) return false;
  auto n = Numbers(text);
  if (n.size() != 4) return false;
  anchor = {{n[0], n[1]}, {n[2], n[3]}, {0.5f, 0.5f}};
  return true;
}

std::string Anchor::ToText() const {
  for (const NamedAnchor& known : Anchors)
    if (known.anchor == *this) return std::string(known.name);
  return fmt::format("({},{},{},{})", min.x, min.y, max.x, max.y);
}

bool Sides::FromText(std::string_view text, Sides& sides) {
  auto n = Numbers(text);
  if (n.size() == 1) n = {n[0], n[0], n[0], n[0]};
  if (n.size() == 2) n = {n[0], n[1], n[0], n[1]};
  if (n.size() != 4) return false;
  sides = {n[0], n[1], n[2], n[3]};
  return true;
}

std::string Sides::ToText() const { return fmt::format("({},{},{},{})", left, top, right, bottom); }

// ---- The tree of rectangles

RectTransform& RectTransform::Of(Node& node) {
  if (auto* rect = node.Get<RectTransform>()) return *rect;
  auto* rect = node.Add<RectTransform>();
  rect->anchor = Anchor::Fill;
  return *rect;
}

// Adds the RectTransforms that are missing between this node and its canvas.
void RectTransform::Created() {
  Node* parent = GetNode().Parent();
  if (parent && !parent->Get<RectTransform>() && parent->GetInParents<Canvas>()) Of(*parent);
}

RectTransform* RectTransform::Parent() const {
  Node* parent = GetNode().Parent();
  return parent ? parent->Get<RectTransform>() : nullptr;
}

const std::vector<RectTransform*>& RectTransform::Children() {
  UpdateCache();
  return children;
}

const std::vector<CanvasPart*>& RectTransform::Parts() {
  UpdateCache();
  return parts;
}

Canvas* RectTransform::OwnCanvas() {
  UpdateCache();
  return ownCanvas;
}

void RectTransform::UpdateCache() {
  if (isCacheValid) return;
  isCacheValid = true;
  children.clear();
  for (auto& child : GetNode().Children()) children.push_back(&Of(*child));
  parts.clear();
  for (auto& c : GetNode().Components())
    if (auto* part = dynamic_cast<CanvasPart*>(c.get())) {
      part->rect = this;
      parts.push_back(part);
    }
  ownCanvas = GetNode().Get<Canvas>();
}

void RectTransform::NodeChanged() {
  isCacheValid = false;
  MarkChanged();
}

// Marks all ancestors too, since a change inside them may change their size.
void RectTransform::MarkChanged() {
  isChanged = true;
  for (RectTransform* r = Parent(); r && !r->isChanged; r = r->Parent()) r->isChanged = true;
}

// ---- Layout

void RectTransform::SetAt(Vec2 p) {
  if (at == p) return;
  at = p;
  if (!isChanged) ApplyFields();
}

// Moving needs no layout, since children move along. So scrolling a long list is cheap.
void RectTransform::ApplyFields() {
  if (size != laidDelta) MarkChanged();
  if (at == laidAt) return;
  if (!isInGroup) GetNode().SetPosition(GetNode().Position() + Vec3{at.x - laidAt.x, at.y - laidAt.y, 0});
  laidAt = at;
}

Vec2 RectTransform::Preferred(float width) {
  Vec2 most;
  for (CanvasPart* part : Parts()) {
    if (!part->IsEnabled()) continue;
    Vec2 p = part->Preferred(width);
    most = {std::max(most.x, p.x), std::max(most.y, p.y)};
  }
  return most;
}

Vec2 RectTransform::Wanted(float width, bool isWidthFixed) {
  Vec2 s = size;
  if (isWidthFixed)
    s.x = width;
  else if (s.x == 0)
    s.x = std::min(Preferred(width).x, width);
  if (s.y == 0) s.y = Preferred(s.x).y;
  for (CanvasPart* part : Parts())
    if (part->IsEnabled()) part->Fit(s);
  return s;
}

void RectTransform::Place(const Rect& r) {
  isInGroup = true;
  ApplyLayout(Vec2{r.x, r.y} + Pivot() * Vec2{r.w, r.h}, {r.w, r.h});
}

void RectTransform::PlaceByAnchor() {
  isInGroup = false;
  RectTransform* parent = Parent();
  Rect part = AnchoredPart(parent ? parent->laidSize : Vec2{});
  Vec2 s = Vec2{part.w, part.h} + size;
  for (CanvasPart* part : Parts())
    if (part->IsEnabled()) part->Fit(s);
  ApplyLayout(Vec2{part.x, part.y} + Pivot() * Vec2{part.w, part.h} + at, s);
}

Rect RectTransform::AnchoredPart(Vec2 outer) const {
  Vec2 from = anchor.min * outer + margin.Start(), span = (anchor.max - anchor.min) * outer - margin.Sum();
  return {from.x, from.y, span.x, span.y};
}

Rect RectTransform::PlaceIn(const Rect& outer) const {
  Rect part = AnchoredPart({outer.w, outer.h});
  Vec2 from = Vec2{outer.x + part.x, outer.y + part.y} + at - Pivot() * size;
  return {from.x, from.y, part.w + size.x, part.h + size.y};
}

void RectTransform::ApplyLayout(Vec2 pivotInParent, Vec2 newSize) {
  RectTransform* parent = Parent();
  Vec2 place = parent ? pivotInParent - parent->Pivot() * parent->laidSize : pivotInParent;
  if (Vec3 p{place.x, place.y, 0}; GetNode().Position() != p) GetNode().SetPosition(p);
  laidAt = at;
  laidDelta = size;
  if (!isChanged && newSize == laidSize) return;
  isChanged = false;
  laidSize = newSize;
  Arrange();
}

void RectTransform::Arrange() {
  bool isArranged = false;
  for (CanvasPart* part : Parts())
    if (part->IsEnabled()) isArranged |= part->Arrange();
  if (isArranged) return;
  for (RectTransform* child : Children())
    if (child->GetNode().IsActive()) child->PlaceByAnchor();
}

void RectTransform::LayOutNow() {
  RectTransform* top = this;
  while (RectTransform* parent = top->Parent()) top = parent;
  if (!top->isChanged) return;
  if (top->GetNode().Get<Canvas>())
    top->Place({0, 0, Canvas::Size().x, Canvas::Size().y});
  else
    top->PlaceByAnchor();
}

// ---- Resulting layout

Vec2 RectTransform::Size() {
  LayOutNow();
  return laidSize;
}

Rect RectTransform::LaidRect() const {
  Vec2 s = laidSize, p = Pivot();
  return {-p.x * s.x, -p.y * s.y, s.x, s.y};
}

Rect RectTransform::LocalRect() {
  LayOutNow();
  return LaidRect();
}

std::array<Vec2, 4> RectTransform::Corners() {
  Rect r = LocalRect();
  return {ToScreen({r.x, r.y}), ToScreen({r.Right(), r.y}), ToScreen({r.Right(), r.Bottom()}),
          ToScreen({r.x, r.Bottom()})};
}

Rect RectTransform::ScreenRect() {
  auto c = Corners();
  auto [left, right] = std::minmax({c[0].x, c[1].x, c[2].x, c[3].x});
  auto [top, bottom] = std::minmax({c[0].y, c[1].y, c[2].y, c[3].y});
  return {left, top, right - left, bottom - top};
}

Vec2 RectTransform::ToScreen(Vec2 local) {
  LayOutNow();
  Vec3 p = GetNode().ToWorld({local.x, local.y, 0});
  return {p.x, p.y};
}

Vec2 RectTransform::ToLocal(Vec2 screen) {
  LayOutNow();
  Vec3 p = GetNode().ToLocal({screen.x, screen.y, 0});
  return {p.x, p.y};
}

void RectTransform::PlaceAt(Vec2 screen) {
  RectTransform* parent = Parent();
  Vec2 now = ToScreen({});
  SetAt(at + (parent ? parent->ToLocal(screen) - parent->ToLocal(now) : screen - now));
}
