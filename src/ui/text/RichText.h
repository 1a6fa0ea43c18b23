#pragma once
// One text on the screen. Caches its layout and letters until text, style, box, language or scale change, so that a
// label may be set every frame: setting an equal text costs one comparison.
#include <string>
#include <string_view>
#include <vector>

#include "ui/text/TextLayout.h"

// A rectangle to draw, in painter's order: outlines, letters, underlines, sprites.
struct PlacedGlyph {
  Rect box;  // units from the upper left corner of the text's box
  Rect uv;   // part of the page, 0 to 1
  Color color;
  uint8_t page = 0;
  bool isSprite = false;  // from the pages of SpriteSheet, in its own colours; else from GlyphPages
};

// For the check of texts: a sprite in the markup that does not exist, or a letter that no font has; else "".
std::string MissingInText(std::string_view markup);

class RichText {
 public:
  void Set(std::string_view markup);
  void SetStyle(const TextStyle& style);

  const TextLayout& Layout(Vec2 box);
  // Pass the `pixelsPerUnit` of the screen, not of an animated node: each new value redraws all letters.
  const std::vector<PlacedGlyph>& Glyphs(Vec2 box, float pixelsPerUnit);

 private:
  std::string markup;
  TextStyle style;
  bool isLaidOut = false;
  Vec2 laidBox;
  TextLanguage laidLanguage = TextLanguage::Chinese;
  TextLayout layout;
  std::vector<PlacedGlyph> glyphs;
  float drawnScale = 0;  // 0: not drawn yet
  int drawnEdition = 0;  // of the glyph pages
};
