#include "ui/Canvas.h"

#include <algorithm>

#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "ui/ClosingWindows.h"
#include "ui/Painter.h"
#include "ui/text/RichText.h"

REGISTER(Component, RectTransform);
REGISTER(Component, Canvas);
REGISTER(Component, SafeArea);

// ---- Screen

namespace {
constexpr Vec2 Designed{1920, 1080};
// Marks and shadows of a list cell reach at most this far beyond it: cells further outside the mask are skipped.
constexpr float LongestOverhang = 100;

struct Screen {
  Vec2 size = Designed;
  float pixelsPerUnit = 1;
  Sides notch;
  Ref<Node> root;
} screen;

ClosingWindows closing;
}  // namespace

void Canvas::SetScreen(Vec2 pixels, const Sides& notch) {
  float scale = std::min(pixels.x / Designed.x, pixels.y / Designed.y);
  if (scale <= 0) return;  // a minimised window has no size
  screen.pixelsPerUnit = scale;
  screen.size = pixels / scale;
  Camera::Screen = screen.size;
  screen.notch = {notch.left / scale, notch.top / scale, notch.right / scale, notch.bottom / scale};
  for (Component* canvas : World::Running<Canvas>()) static_cast<Canvas*>(canvas)->GetRect().MarkChanged();
  for (Component* area : World::Running<SafeArea>()) static_cast<SafeArea*>(area)->Keep();
}

Vec2 Canvas::Size() { return screen.size; }
float Canvas::PixelsPerUnit() { return screen.pixelsPerUnit; }
Sides Canvas::Notch() { return screen.notch; }
void Canvas::Reset() {
  screen = {};
  closing = {};
  Camera::Screen = screen.size;
}

Node& Canvas::LayerNode(CanvasLayer layer) {
  if (!screen.root) {
    screen.root = World::Create("Canvas");
    World::Keep(*screen.root);
    screen.root->Add<Canvas>();
    for (const EnumItem& item : EnumItems(CanvasLayer{})) World::Create(std::string(item.name), screen.root.Get());
  }
  return *screen.root->Children()[static_cast<size_t>(layer)];
}

void SafeArea::Keep() {
  auto free = [this](float notch) { return notch > 0 ? notch + beyondNotch : edge; };
  float left = free(Canvas::Notch().left), right = free(Canvas::Notch().right);
  const Anchor& anchor = GetRect().GetAnchor();
  if (anchor.min.x == anchor.max.x) {  // a control at an edge moves and keeps its size
    float by = anchor.min.x < 0.5f ? left : anchor.min.x > 0.5f ? -right : 0;
    left = by;
    right = -by;
  }
  GetRect().SetMargin({left, 0, right, 0});
}

// ---- One walk over everything visible, in the order of painting

namespace {
struct Waiting {  // a canvas that is painted later
  RectTransform* rect;
  View view;
  int order;
};
std::vector<Waiting> waiting;  // kept, so that frames allocate nothing

bool Touches(const Rect& a, const Rect& b) {
  return a.x < b.Right() && b.x < a.Right() && a.y < b.Bottom() && b.y < a.Bottom();
}

void StepInto(View& view, const Node& node) {
  Vec3 position = node.Position(), scale = node.Scale();
  Quat turn = node.Rotation();
  view.origin = view.ToScreen({position.x, position.y});
  if (turn != Quat{}) {  // a card that turns about y becomes narrow
    Vec3 x = turn * Vec3{1, 0, 0}, y = turn * Vec3{0, 1, 0};
    Vec2 right = view.right, down = view.down;
    view.right = right * x.x + down * x.y;
    view.down = right * y.x + down * y.y;
  }
  view.right = view.right * scale.x;
  view.down = view.down * scale.y;
}

// A canvas inside another, such as an open list of options, ignores the masks around it.
View Unmasked(View view) {
  view.clip = {0, 0, screen.size.x, screen.size.y};
  view.roundRadius = 0;
  view.fade = View().fade;
  return view;
}

bool IsLayer(const RectTransform& rect) { return screen.root && rect.GetNode().Parent() == screen.root.Get(); }

template <class See>
void WalkWaiting(size_t from, const See& see);

template <class See>
void Walk(RectTransform& rect, View own, const See& see) {
  rect.ApplyFields();
  StepInto(own, rect.GetNode());
  own.depth = 0;
  View inside = own;
  for (CanvasPart* part : rect.Parts())
    if (part->IsEnabled()) part->Shape(own, inside);
  see(rect, own);
  if (inside.clip.w <= 0 || inside.clip.h <= 0) return;
  const bool isLayer = IsLayer(rect);
  for (RectTransform* child : rect.Children()) {
    if (!child->GetNode().IsActive()) continue;
    if (child->IsInGroup()) {
      Vec3 p = child->GetNode().Position();
      Rect cell = child->LaidRect();
      if (!Touches(inside.Bounds(Rect{cell.x + p.x, cell.y + p.y, cell.w, cell.h}.Grown(LongestOverhang)), inside.clip))
        continue;
    }
    const size_t before = waiting.size();
    if (auto* canvas = child->OwnCanvas(); canvas && canvas->IsEnabled())
      waiting.push_back({child, Unmasked(inside), canvas->order});
    else
      Walk(*child, inside, see);
    if (isLayer) WalkWaiting(before, see);  // canvases in a window stay below the next window
  }
}

template <class See>
void WalkWaiting(size_t from, const See& see) {
  while (waiting.size() > from) {
    auto next = std::ranges::min_element(waiting.begin() + static_cast<std::ptrdiff_t>(from), waiting.end(), {},
                                         &Waiting::order);  // ties in tree order
    Waiting canvas = *next;
    waiting.erase(next);
    Walk(*canvas.rect, canvas.view, see);
  }
}

template <class See>
void WalkAll(const See& see) {
  Canvas::LayoutNow();
  waiting.clear();
  for (Component* c : World::Running<Canvas>()) {
    auto* canvas = static_cast<Canvas*>(c);
    if (!canvas->GetRect().Parent()) waiting.push_back({&canvas->GetRect(), Unmasked({}), canvas->order});
  }
  std::ranges::sort(waiting, {}, [](const Waiting& root) { return root.rect->InstanceId(); });
  WalkWaiting(0, see);
}
}  // namespace

void Canvas::LayoutNow() {
  for (Component* canvas : World::Running<Canvas>()) static_cast<Canvas*>(canvas)->GetRect().Size();
}

void Canvas::Paint(DrawList& list) {
  closing.BeginFrame(list);
  list.screen = screen.size;
  list.items.clear();
  WalkAll([&](RectTransform& rect, const View& view) {
    if (const RectTransform* parent = rect.Parent(); !parent || IsLayer(*parent)) closing.BeginWindow(rect, list);
    if (view.alpha <= 0) return;
    Painter painter(list, view, rect);
    for (CanvasPart* part : rect.Parts())
      if (part->IsEnabled()) part->Paint(painter);
  });
  closing.EndFrame(list);
}

void Canvas::FadeOut(const RectTransform& window) { closing.Add(window); }

void Canvas::FindUnder(Vec2 point, std::vector<Node*>& found) {
  found.clear();
  WalkAll([&](RectTransform& rect, const View& view) {
    if (!view.takesTouches || !view.clip.Contains(point)) return;
    Vec2 local = view.ToLocal(point);
    for (CanvasPart* part : rect.Parts())
      if (part->IsEnabled() && part->IsTouched(local)) {
        found.push_back(&rect.GetNode());
        break;
      }
  });
  std::ranges::reverse(found);
}

// ---- Views and painters

Vec2 View::ToLocal(Vec2 p) const {
  p -= origin;
  float area = right.x * down.y - right.y * down.x;
  if (!area) return {1e9f, 1e9f};  // scaled to nothing: nowhere near
  return {(p.x * down.y - p.y * down.x) / area, (p.y * right.x - p.x * right.y) / area};
}

Rect View::Bounds(const Rect& r) const {
  Vec2 center = ToScreen(r.Center());
  float w = std::fabs(right.x) * r.w + std::fabs(down.x) * r.h, h = std::fabs(right.y) * r.w + std::fabs(down.y) * r.h;
  return {center.x - w / 2, center.y - h / 2, w, h};
}

bool Painter::Sees(const Rect& r, float beyond) const { return Touches(view.Bounds(r.Grown(beyond)), view.clip); }

DrawItem* Painter::Add(DrawItem::Kind kind, const Rect& r, float beyond) {
  if (!Sees(r, beyond)) return nullptr;
  DrawItem& item = list.items.emplace_back();
  item.kind = kind;
  item.center = view.ToScreen(r.Center());
  item.right = view.right * (r.w / 2);
  item.down = view.down * (r.h / 2);
  item.size = {r.w, r.h};
  item.clip = view.clip;
  item.round = view.round;
  item.roundRadius = view.roundRadius;
  item.roundTurn = view.roundTurn;
  item.fade = view.fade;
  item.alpha = view.alpha;
  return &item;
}

void Painter::Write(RichText& text, const Rect& r) {
  for (const PlacedGlyph& glyph : text.Glyphs({r.w, r.h}, Canvas::PixelsPerUnit())) {
    const Rect box{r.x + glyph.box.x, r.y + glyph.box.y, glyph.box.w, glyph.box.h};
    DrawItem* item = Add(glyph.isSprite ? DrawItem::Picture : DrawItem::Glyph, box);
    if (!item) continue;
    item->page = glyph.page;
    item->uv = glyph.uv;
    item->style.top = glyph.color;
  }
}
