#include "ui/WorldText.h"

REGISTER(Component, WorldText);

const std::vector<PlacedGlyph>& WorldText::Glyphs(float pixelsPerUnit) {
  TextStyle style;
  style.size = size;
  style.weight = TextWeight::Black;
  style.color = color;
  style.outline = size * .09f;
  style.outlineColor = outlineColor;
  drawn.Set(text);
  drawn.SetStyle(style);
  return drawn.Glyphs({}, pixelsPerUnit);
}
