#pragma once
// The style that a layout sets for a whole text. Tags inside the text change parts of it.
#include "base/Math.h"
#include "ui/text/Fonts.h"

struct TextStyle {
  float size = 36;  // units; a capital letter is about 0.73 of it
  TextWeight weight = TextWeight::Medium;
  Color color = Color::FromRgb(0x35214A);
  Color numbers{0, 0, 0, 0};  // of digits outside of coloured tags; invisible: like the text
  float outline = 0;          // radius in units
  Color outlineColor = Color::FromRgb(0x35214A);
  Vec2 align;                // 0 left or top, 0.5 middle, 1 right or bottom
  float lineHeight = 1.24f;  // of the size; descriptions take 1.3 to 1.4
  bool isRich = true;        // reads tags; plain labels show them as text
  bool isWrapped = true;
  bool hasDots = false;  // shortens long text with dots: for players' names only
  bool operator==(const TextStyle&) const = default;
};
