#include "ui/Button.h"

#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "ui/Label.h"
#include "ui/Painter.h"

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

void Button::Paint(Painter& painter) {
  if (!busy) return;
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
