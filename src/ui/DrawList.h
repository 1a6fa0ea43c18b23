#pragma once
// A frame of the canvas as plain data in painter's order: rendering needs neither nodes nor controls. Boxes, pictures
// and letters share one type of item.
#include <cstdint>
#include <vector>

#include "base/Record.h"

// The look of a box. All lengths are layout units; content/layouts/parts/styles.tree has the shared ones.
struct BoxStyle {
  float radius = 0;   // of the outer corners
  float line = 0;     // outline, inside the rectangle
  float lip = 0;      // thick lower edge of what can be pressed
  float gloss = 0;    // upper edge: light on raised boxes, dark in wells
  float drop = 0;     // hard shadow below
  float soft = 0;     // blur of that shadow
  Color top, bottom;  // face, from above to below
  Color lineColor = Color::FromRgb(0x35214A), lipColor{0, 0, 0, 0}, glossColor{1, 1, 1, 0.6f};
  Color dropColor = Color::FromRgb(0x35214A, 0.3f);
  bool operator==(const BoxStyle&) const = default;
  RECORD(BoxStyle, radius, line, lip, gloss, drop, soft, top, bottom, lineColor, lipColor, glossColor, dropColor)
};

struct DrawItem {
  enum Kind : uint8_t {
    Box,      // a BoxStyle
    Glyph,    // 8-bit coverage from a glyph page, in the colour `style.top`
    Picture,  // from a sprite page, times `style.top`
    Texture,  // a picture made by the renderer: minimap, blurred world, portrait; `page` is its number
  } kind = Box;
  uint8_t page = 0;
  bool isRadial = false;  // for `fill`
  // Middle of the rectangle, and its half width and half height as vectors: turned and scaled nodes need no extra case.
  Vec2 center, right, down;
  Vec2 size;  // width and height before scaling, for corners that keep their shape
  Rect uv;    // part of the page, 0 to 1
  Rect clip;  // nothing is drawn outside, in screen units
  // Nothing is drawn outside this rectangle with round corners either. It is no part of `clip`, since a round picture
  // in a list keeps its corners while the list cuts it.
  Rect round;
  float roundRadius = 0;  // 0: no such rectangle
  float alpha = 1;
  // Part of the rectangle that is shown, 0 to 1: clockwise from the top if `isRadial`, else from the left.
  float fill = 1;
  float roundTurn = 0;  // of `round`, about its middle; radians
  // Heights on the screen of the ends of a list that goes on there: the item fades towards them.
  static constexpr float FadeLength = 64;  // units
  Vec2 fade{-1e6f, 1e6f};
  BoxStyle style;
};

struct DrawList {
  Vec2 screen{1920, 1080};  // layout units that cover the window; wider on long phones
  std::vector<DrawItem> items;

  // Removes the items below one that covers the whole screen. True when there is one: the world is hidden then.
  bool DropHidden();
};
