#include "ui/Graphics.h"

#include <algorithm>

#include "base/Log.h"
#include "engine/Content.h"
#include "engine/visual/Camera.h"
#include "ui/Canvas.h"
#include "ui/Painter.h"
#include "ui/SpriteSheet.h"

REGISTER(Component, Box);
REGISTER(Component, Awning);
REGISTER(Component, Image);
REGISTER(Component, RawImage);
REGISTER(Component, UIBgBlur);
REGISTER(Component, TouchArea);
REGISTER(Component, CanvasGroup);
REGISTER(Component, Mask);

void Graphic::Paint(Painter& painter) { PaintIn(painter, painter.rect.LaidRect(), color); }
bool Graphic::IsTouched(Vec2 local) { return touch && GetRect().LaidRect().Contains(local); }
bool TouchArea::IsTouched(Vec2 local) { return touch && GetRect().LaidRect().Grown(reach).Contains(local); }

// ---- Boxes

namespace {
constexpr float PressedLip = 2;  // what is left of the lower edge while a button is pressed

const Node* FindPart(std::string_view tree, std::string_view name) {
  const Node* parts = Content::Find(tree);
  return parts ? parts->Find(name) : nullptr;
}

const BoxStyle* SharedStyle(std::string_view name) {
  const Node* node = FindPart("styles", name);
  const Box* box = node ? node->Get<Box>() : nullptr;
  return box ? &box->style.box : nullptr;
}

float SinkOf(const BoxStyle& style, float depth) { return std::max(style.lip - PressedLip, 0.f) * depth; }

// The box sinks into its own lower edge, so that the edge stays where it is.
void Press(BoxStyle& style, Rect& rect, float depth) {
  float sunk = SinkOf(style, depth);
  rect = {rect.x, rect.y + sunk, rect.w, rect.h - sunk};
  style.lip -= sunk;
  style.drop *= 1 - Clamp01(depth);
  style.top = Lerp(style.top, style.bottom, Clamp01(depth));
}

void SwitchOff(BoxStyle& style) {
  style.top = Color::FromRgb(0xDAD3DC);
  style.bottom = Color::FromRgb(0xC9C0CE);
  style.lipColor = Color::FromRgb(0xA79DB0);
  style.lineColor = Color::FromRgb(0x8B7E98);
}
}  // namespace

bool BoxLook::FromText(std::string_view text, BoxLook& look) {
  size_t brace = std::min(text.find('{'), text.size());
  BoxLook read{std::string(text.substr(0, brace)), {}};
  if (!read.name.empty()) {
    const BoxStyle* shared = SharedStyle(read.name);
    if (!shared) return false;
    read.box = *shared;
  }
  if (brace < text.size()) ReadText(TypeOf<BoxStyle>(), &read.box, text.substr(brace));
  look = read;
  return true;
}

std::string BoxLook::ToText() const { return WriteText(box); }

void Box::SetStyle(std::string_view name) {
  if (name != style.name && !BoxLook::FromText(name, style)) Log::Error("There is no box style '{}'", name);
}

float Box::Sink(float depth) const { return SinkOf(style.box, depth); }

void Box::PaintIn(Painter& painter, const Rect& whole, Color tint) {
  BoxStyle drawn = style.box;
  Rect rect = whole;
  for (Color* face : {&drawn.top, &drawn.bottom, &drawn.lipColor}) *face = *face * tint;
  if (painter.view.isOff && drawn.lip) SwitchOff(drawn);
  if (painter.view.depth) Press(drawn, rect, painter.view.depth);
  drawn.radius = std::min({drawn.radius, rect.w / 2, rect.h / 2});
  if (DrawItem* item = painter.Add(DrawItem::Box, rect, drawn.drop + drawn.soft)) item->style = drawn;
}

void Awning::PaintIn(Painter& painter, const Rect& cloth, Color tint) {
  bool isSea = tint.r == 1 && tint.g == 1 && tint.b == 1;
  Color dark = isSea ? Color::FromRgb(0x1E9C98) : tint,
        light = isSea ? Color::FromRgb(0x35B4AC) : Lerp(tint, Color{}, 0.2f);
  float count = std::max(1.f, std::round(cloth.w / 96)), strip = cloth.w / count, radius = strip / 2;
  BoxStyle style;
  style.radius = radius;
  style.drop = 7;
  style.dropColor = Color::FromRgb(0x35214A, 0.22f);
  Rect shown = painter.view.Bounds({cloth.x, cloth.y, cloth.w, cloth.h + style.drop});
  for (float i = 0; i < count; i++) {  // each strip begins above the cloth, where its upper corners are cut off
    Rect rect{cloth.x + i * strip, cloth.y - radius, strip + 0.6f, cloth.h + radius};
    DrawItem* item = painter.Add(DrawItem::Box, rect, style.drop);
    if (!item) continue;
    style.top = style.bottom = std::fmod(i, 2.f) ? light : dark;
    item->style = style;
    item->clip = item->clip.Intersection(shown);
  }
  DrawItem* shine = painter.Add(DrawItem::Box, {cloth.x, cloth.y, cloth.w, 5});
  if (shine) shine->style.top = shine->style.bottom = {1, 1, 1, 0.45f};
}

// ---- Pictures

namespace {
constexpr float OffAlpha = 0.45f;  // of pictures on a disabled control

struct Picture {
  const Image& image;
  const PackedSprite& packed;
  Color tint;
};

void PaintPart(Painter& painter, const Picture& picture, const Rect& rect, const Rect& uv) {
  DrawItem* item = painter.Add(DrawItem::Picture, rect);
  if (!item) return;
  item->page = picture.packed.page;
  item->uv = uv;
  item->fill = Clamp01(picture.image.fill);
  item->isRadial = picture.image.ring;
  item->style.top = picture.tint;
  if (painter.view.isOff) item->alpha *= OffAlpha;
}

void PaintWhole(Painter& painter, const Picture& picture, const Rect& rect) {
  if (float drop = picture.image.drop) {
    Picture shadow{picture.image, picture.packed, Color::FromRgb(0x35214A, 0.28f * picture.tint.a)};
    PaintPart(painter, shadow, {rect.x, rect.y + drop, rect.w, rect.h}, picture.packed.uv);
  }
  PaintPart(painter, picture, rect, picture.packed.uv);
}

// Corners keep their shape, edges are stretched one way, the middle both ways.
void PaintStretched(Painter& painter, const Picture& picture, const Rect& rect, float border) {
  const PackedSprite& packed = picture.packed;
  float edge = std::min({border, rect.w / 2, rect.h / 2});
  const float xs[] = {0, edge, rect.w - edge, rect.w}, ys[] = {0, edge, rect.h - edge, rect.h};
  Vec2 part{packed.uv.w * border / packed.size.x, packed.uv.h * border / packed.size.y};
  const float us[] = {0, part.x, packed.uv.w - part.x, packed.uv.w},
              vs[] = {0, part.y, packed.uv.h - part.y, packed.uv.h};
  for (int row = 0; row < 3; row++)
    for (int column = 0; column < 3; column++)
      PaintPart(painter, picture,
                {rect.x + xs[column], rect.y + ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]},
                {packed.uv.x + us[column], packed.uv.y + vs[row], us[column + 1] - us[column], vs[row + 1] - vs[row]});
}

Rect Fitted(const Rect& into, Vec2 size) {
  float scale = std::min(into.w / size.x, into.h / size.y);
  Vec2 fitted = size * scale;
  return {into.Center().x - fitted.x / 2, into.Center().y - fitted.y / 2, fitted.x, fitted.y};
}

// Drawings are templates that are never instantiated: their nodes are painted at the image.
void PaintDrawing(Painter& painter, const Node& part, const Rect& rect, Color tint) {
  for (auto& component : part.Components())
    if (auto* graphic = dynamic_cast<Graphic*>(component.get())) graphic->PaintIn(painter, rect, graphic->color * tint);
  for (auto& child : part.Children()) {
    auto* place = child->Get<RectTransform>();
    if (child->IsActive()) PaintDrawing(painter, *child, place ? place->PlaceIn(rect) : rect, tint);
  }
}
}  // namespace

bool Image::HasSprite(std::string_view sprite) { return SpriteSheet::Find(sprite) || FindPart("sprites", sprite); }

std::string Image::Missing() const { return sprite.empty() || HasSprite(sprite) ? "" : "sprite '" + sprite + "'"; }

void Image::Look() {
  if (foundName == sprite) return;
  foundName = sprite;
  found = SpriteSheet::Find(sprite);
  drawing = found || sprite.empty() ? nullptr : FindPart("sprites", sprite);
}

float Image::Sink(float depth) const {
  auto* box = drawing ? drawing->Get<Box>() : nullptr;
  return box ? box->Sink(depth) : 0;
}

void Image::PaintIn(Painter& painter, const Rect& rect, Color tint) {
  if (tint.a <= 0 || rect.w <= 0 || rect.h <= 0) return;
  Look();
  if (places.x <= 0 || places.y <= 0) return PaintOnce(painter, rect, tint);
  for (float y = 0; y < rect.h; y += places.y)
    for (float x = 0; x < rect.w; x += places.x) PaintOnce(painter, {rect.x + x, rect.y + y, places.x, places.y}, tint);
}

void Image::PaintOnce(Painter& painter, const Rect& rect, Color tint) {
  if (drawing) {  // keeps its round ends, and becomes as wide as it is filled
    const float shown = rect.w * Clamp01(fill);
    if (shown > 0) PaintDrawing(painter, *drawing, {rect.x, rect.y, shown, rect.h}, tint);
    return;
  }
  if (!found) {
    DrawItem* item = solid ? painter.Add(DrawItem::Box, rect) : nullptr;
    if (!item) return;
    item->style.top = item->style.bottom = tint;
    item->fill = Clamp01(fill);
    item->isRadial = ring;
    return;
  }
  const PackedSprite& packed = SpriteSheet::Pack(*found);
  if (packed.uv.w <= 0) return;
  Picture picture{*this, packed, tint};
  if (found->border)
    PaintStretched(painter, picture, rect, found->border);
  else
    PaintWhole(painter, picture, keepShape ? Fitted(rect, packed.size) : rect);
}

void RawImage::PaintIn(Painter& painter, const Rect& rect, Color tint) {
  DrawItem* item = texture < 0 ? nullptr : painter.Add(DrawItem::Texture, rect);
  if (!item) return;
  item->page = static_cast<uint8_t>(texture);
  item->uv = {0, 0, 1, 1};
  item->style.top = tint;
}

void UIBgBlur::SetEnable(bool isOK) {
  GetNode().SetActive(isOK);
  if (isOK) Camera::wantsBlurred = true;
}

void UIBgBlur::SetSortingOrder(int order) { GetNode().GetOrAdd<Canvas>()->order = order; }

// ---- What affects the whole subtree

void CanvasGroup::Shape(View& own, View& inside) {
  for (View* view : {&own, &inside}) {
    view->alpha *= Clamp01(alpha);
    view->takesTouches &= blocksTouches;
  }
}

void Mask::Shape(View& own, View& inside) {
  constexpr float Sharp = 0.01f;  // the radius of a turned mask without round corners, which `clip` cannot hold
  const Rect rect = GetRect().LaidRect();
  inside.clip = inside.clip.Intersection(own.Bounds(rect));
  const float turn = std::atan2(own.right.y, own.right.x);
  if (!radius && !turn) return;
  const Vec2 middle = own.ToScreen(rect.Center()), size{rect.w * own.right.Length(), rect.h * own.down.Length()};
  inside.round = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  inside.roundRadius = std::max(radius * own.right.Length(), Sharp);
  inside.roundTurn = turn;
}
