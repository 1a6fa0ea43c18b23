#pragma once
// A word or number in the world: damage over a head, the name of a place. It stands upright above its node and has the
// same size on the screen wherever that is.
#include "engine/Component.h"
#include "ui/text/RichText.h"

class WorldText : public Component {
 public:
  std::string text;  // may hold tags
  float size = 30;   // layout units
  Color color, outlineColor = Color::FromRgb(0x35214A);
  Vec3 offset;  // from the node, in the world's directions
  float alpha = 1;
  float scale = 1;       // times the size, for movements: unlike that one it costs nothing to change
  float reach = 0;       // fades farther than this from the middle of the screen, where buttons are; 0: it never does
  bool isAbove = false;  // the others; of those the newest lies on top
  RECORD(WorldText, text, size, color, outlineColor, offset, alpha, scale, reach, isAbove)

  std::string Missing() const override { return MissingInText(text); }
  // To be drawn around the point; nothing of it changes while the text and its style stay the same.
  const std::vector<PlacedGlyph>& Glyphs(float pixelsPerUnit);
  Vec2 Measured() { return drawn.Layout({}).size; }

 private:
  RichText drawn;
};
