#include "ui/Slider.h"

REGISTER(Component, Slider);
REGISTER(Component, ScrollBar);

void Slider::SetValue(float v) {
  v = std::clamp(whole ? std::round(v) : v, min, std::max(min, max));
  if (v == value) return;
  value = v;
  Show();
  onChange.Call(value);
}

void Slider::Follow(const Touch& touch) {
  if (!IsInteractable()) return;
  Rect track = GetRect().LocalRect();
  if (track.w > 0) SetValue(Lerp(min, max, Clamp01((GetRect().ToLocal(touch.at).x - track.x) / track.w)));
}

void Slider::Show() {
  float share = max > min ? Clamp01((value - min) / (max - min)) : 0;
  if (fill) RectTransform::Of(*fill).SetAnchor({{0, 0}, {share, 1}, {0, 0.5f}});
  if (knob) RectTransform::Of(*knob).SetAnchor({{share, 0.5f}, {share, 0.5f}, {0.5f, 0.5f}});
}

void ScrollBar::SetPlace(float newValue, float newSize) {
  value = Clamp01(newValue);
  size = Clamp01(newSize);
  if (!handle) return;
  float from = value * (1 - size);
  Vec2 start{from, 0}, end{from + size, 1};
  if (vertical) {
    start = {0, from};
    end = {1, from + size};
  }
  RectTransform::Of(*handle).SetAnchor({start, end, {0.5f, 0.5f}});
}
