#include "ui/Button.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "ui/Keyboard.h"
#include "ui/Label.h"
#include "ui/Painter.h"
#include "ui/text/RichText.h"

REGISTER(Component, Button);

namespace {
constexpr float PressTime = 0.06f, ReleaseTime = 0.12f;  // seconds of real time: some windows stop the game
constexpr float DotSize = 24, DotStep = 44;              // of the three dots of a busy button

// Overshoots by a tenth and comes back.
float OutBack(float t) {
  float rest = t - 1;
  return 1 + 2.70158f * rest * rest * rest + 1.70158f * rest * rest;
}
}  // namespace

bool Control::IsInteractable() const {
  if (!interactable) return false;
  for (const Node* n = &GetNode(); n; n = n->Parent())
    if (auto* group = n->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable) return false;
  return true;
}

void Control::Clicked(const Touch&) { Audio::PlayInterface(IsInteractable() ? "sfx_ui_Click" : "sfx_ui_refuse"); }

void Button::Click() {
  if (busy) return;
  if (IsInteractable())
    onClick.Call();
  else if (!interactable)
    onOffClick.Call();
}

void Button::SetPressed(bool pressed) {
  if (pressed && (busy || !IsInteractable())) return;
  if (pressed == isPressed) return;
  isPressed = pressed;
  changed = Time.real;
}

float Button::Depth() const {
  float passed = static_cast<float>(Time.real - changed);
  return isPressed ? Clamp01(passed / PressTime) : 1 - OutBack(Clamp01(passed / ReleaseTime));
}

void Button::Shape(View& own, View& inside) {
  Control::Shape(own, inside);
  if (busy) inside.alpha = 0;
  own.depth = Depth();
  if (!own.depth) return;
  if (auto* face = GetNode().Get<Graphic>()) inside.origin += own.down * face->Sink(own.depth);
}

void Button::Enabled() { appeared = Time.real; }
double Button::Age() const { return Time.real - appeared; }

bool Button::HasKey(std::string_view name) const {
  return std::ranges::any_of(key | std::views::split(' '), [&](auto part) { return std::ranges::equal(part, name); });
}

void Button::Paint(Painter& painter) {
  if (busy)
    PaintDots(painter);
  else if (!key.empty() && Keyboard::isInUse && !painter.view.isOff)
    PaintKey(painter);
}

// A small key that hangs on the button's edge, clear of its text.
void Button::PaintKey(Painter& painter) const {
  constexpr float Height = 42, LeastWidth = 42, Sides = 24, Below = 12, Lip = 5;
  const std::string_view shown = std::string_view(key).substr(0, key.find(' '));
  if (shown == "Escape") return;
  struct Word {
    RichText text;
    float width = 0;
  };
  static std::map<std::string, Word, std::less<>> words;  // of all buttons
  Word& word = words[std::string(shown)];
  if (!word.width) {
    TextStyle style;
    style.size = 26;
    style.weight = TextWeight::Black;
    style.align = {0.5f, 0.5f};
    style.isWrapped = false;
    word.text.Set(shown);
    word.text.SetStyle(style);
    word.width = word.text.Layout({}).size.x;
  }
  const float width = std::max(LeastWidth, word.width + Sides);
  const Rect button = painter.rect.LaidRect();
  const Rect cap{button.x + button.w * keyAt.x - width / 2, button.y + button.h * keyAt.y - Height / 2 + Below, width,
                 Height};
  static const BoxLook Look = [] {
    BoxLook look;
    BoxLook::FromText("keyCap", look);
    return look;
  }();
  if (DrawItem* item = painter.Add(DrawItem::Box, cap, Look.box.drop)) item->style = Look.box;
  painter.Write(word.text, {cap.x, cap.y, cap.w, cap.h - Lip});
}

void Button::PaintDots(Painter& painter) const {
  auto* box = GetNode().Get<Box>();
  auto* label = GetNode().GetInChildren<Label>();
  Vec2 middle = painter.rect.LaidRect().Center() - Vec2{0, box ? box->style.box.lip / 2 : 0};
  for (int i = 0; i < 3; i++) {
    Vec2 at = middle + Vec2{DotStep * static_cast<float>(i - 1), 0};
    DrawItem* item = painter.Add(DrawItem::Box, {at.x - DotSize / 2, at.y - DotSize / 2, DotSize, DotSize});
    if (!item) continue;
    item->style.radius = DotSize / 2;
    item->style.top = item->style.bottom = label ? label->color : Color::FromRgb(0x35214A);
    item->alpha *= 0.65f + 0.35f * std::cos(static_cast<float>(Time.real) * 5 - static_cast<float>(i));
  }
}
