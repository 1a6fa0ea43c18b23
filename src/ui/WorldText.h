#pragma once
// A word or number in the world: damage over a head, the name of a place. It faces the screen, centred on its node plus
// `offset`, and has the same size there at any distance.
#include "engine/Component.h"
#include "ui/text/RichText.h"

class WorldText : public Component {
 public:
  std::string text;  // may hold tags
  float size = 30;   // layout units
  Color color, outlineColor = Color::FromRgb(0x35214A);
  Vec3 offset;  // from the node, in the world's directions
  float alpha = 1;
  float scale = 1;  // multiplies `size`; for animations, as changing it costs nothing
  float turn = 0;   // degrees, clockwise around the middle
  // Hidden where buttons are: farther than this from the screen's middle, in units, and sideways 1.7 times as far.
  // 0: never.
  float reach = 0;
  bool isAbove = false;  // drawn above the others; among equals the newest is on top
  RECORD(WorldText, text, size, color, outlineColor, offset, alpha, scale, turn, reach, isAbove)

  std::string Missing() const override { return MissingInText(text); }
  // Measured from the upper left corner of the text; cached until the text or its style changes.
  const std::vector<PlacedGlyph>& Glyphs(float pixelsPerUnit);
  Vec2 Measured() { return drawn.Layout({}).size; }

 private:
  RichText drawn;
};
