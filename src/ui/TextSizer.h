#pragma once
// Keeps a rectangle as large as a text on or below it, within limits: for bubbles and signs whose words change.
#include <limits>

#include "ui/Label.h"

ENUM(TextSizerMode, None, Horizontal, Vertical, Both)  // the axes that follow the text
FLAGS(TextSizerMode)

class TextSizer : public CanvasPart {
 public:
  using Mode = TextSizerMode;
  Ref<Label> Text;
  bool ResizeTextObject = true;                                         // the text's own rectangle too
  Vec2 Padding;                                                         // around the text, both sides together
  Vec2 MinSize, MaxSize{1000, std::numeric_limits<float>::infinity()};  // of the text; a longer one wraps
  Mode ControlAxes = Mode::Both;
  bool UseTween = false;  // grows and shrinks smoothly
  float TweenSpeed = 5;   // share of the missing size per second, at first
  RECORD(TextSizer, Text, ResizeTextObject, Padding, MinSize, MaxSize, ControlAxes, UseTween, TweenSpeed)

  // Bounds of the text. An axis that does not follow it keeps its size.
  float MinX() { return Has(ControlAxes, Mode::Horizontal) ? MinSize.x : GetRect().Size().x - Padding.x; }
  float MinY() { return Has(ControlAxes, Mode::Vertical) ? MinSize.y : GetRect().Size().y - Padding.y; }
  float MaxX() { return Has(ControlAxes, Mode::Horizontal) ? MaxSize.x : MinX(); }
  float MaxY() { return Has(ControlAxes, Mode::Vertical) ? MaxSize.y : MinY(); }

  void Refresh();  // fits again, though the text is the same
  void Enabled() override { Refresh(); }
  void Update() override;

 private:
  Vec2 FittedText();
  std::string lastText;
  Mode lastControlAxes{};
  bool isRefreshDue = true;
  Vec2 currentSize, targetSize;  // with padding
};
