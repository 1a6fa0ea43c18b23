#include "ui/TextSizer.h"

#include <cmath>

#include "base/Time.h"

REGISTER(Component, TextSizer);

namespace {
// Works for stretched rectangles too.
void Resize(RectTransform& rect, Vec2 size) { rect.SetSize(rect.SizeDelta() + size - rect.Size()); }
bool IsNear(Vec2 a, Vec2 b, float distance) { return (a - b).Length() < distance; }
}  // namespace

void TextSizer::Refresh() {
  isRefreshDue = true;
  currentSize = GetRect().Size();
}

Vec2 TextSizer::FittedText() {
  auto bound = [](float length) { return std::isfinite(length) ? length : 0; };
  const Vec2 size = Text->SizeWithin({bound(MaxX()), bound(MaxY())});
  return {std::clamp(size.x, MinX(), MaxX()), std::clamp(size.y, MinY(), MaxY())};
}

void TextSizer::Update() {
  constexpr float Settled = 1e-5f, Arrived = 0.01f;
  if (!Text) return;
  bool isSame = Text->Text() == lastText && ControlAxes == lastControlAxes;
  if (isSame && !isRefreshDue && IsNear(currentSize, targetSize, Settled)) return;
  isRefreshDue = false;
  lastText = Text->Text();
  lastControlAxes = ControlAxes;

  targetSize = FittedText() + Padding;
  float part = UseTween ? Clamp01(Time.realDelta * TweenSpeed) : 1;  // some windows pause the game
  currentSize = Lerp(currentSize, targetSize, part);
  if (IsNear(currentSize, targetSize, Arrived)) currentSize = targetSize;
  Resize(GetRect(), currentSize);
  if (ResizeTextObject) Resize(Text->GetRect(), currentSize - Padding);
}
