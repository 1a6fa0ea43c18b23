#pragma once
// The position of each letter of a text: a pure function of the text, its style, its box and the language. Draws no
// letters, so it costs the same in headless runs.
//
// Text that does not fit its box first takes more lines, then shrinks (to 85 %, never below size 30), then overflows. A
// number stays on one line and shrinks until it fits.
#include <string>
#include <string_view>
#include <vector>

#include "ui/text/TextStyle.h"

struct PlacedLetter {
  FontGlyph glyph;
  Vec2 pen;  // left end of the letter on its baseline
  float size = 0;
  Color color;
};
struct TextPicture {  // a sprite among the letters
  std::string name;
  Rect box;
};
struct TextLine {  // under letters
  Rect box;
  Color color;
};
struct TextLink {
  std::string id;
  std::vector<Rect> areas;  // one for each line it stands on
};

// All places are units from the upper left corner of the box, y down.
struct TextLayout {
  std::vector<PlacedLetter> letters;
  std::vector<TextPicture> pictures;
  std::vector<TextLine> underlines;
  std::vector<TextLink> links;
  Vec2 size;  // of the text itself, not of its box
  int lineCount = 0;
  float scale = 1;  // below 1 when the text was made smaller to fit

  // The link under a point, with a little room for fingers; -1 when there is none.
  int LinkAt(Vec2 point) const;
};

// A side of the box that is 0 has no limit.
TextLayout LayOutText(std::string_view markup, const TextStyle& style, Vec2 box, TextLanguage language);
