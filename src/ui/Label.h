#pragma once
// Text on the canvas, plain or with markup: colours, sizes, pictures and links (see text/Markup.h).
#include <string>
#include <string_view>

#include "base/CallbackList.h"
#include "ui/Graphics.h"
#include "ui/text/RichText.h"

class Label : public Graphic {
 public:
  float size = 36;
  bool heavy = false;         // the black weight: titles, buttons, numbers
  Color numbers{0, 0, 0, 0};  // of the numbers in it; invisible: like the rest
  float outline = 0;          // radius of the line around the letters
  Color outlineColor = Color::FromRgb(0x35214A);
  Vec2 align{0.5f, 0.5f};  // of the text in its rectangle: 0 left or top, 1 right or bottom
  float lineHeight = 1.24f;
  bool rich = true;  // false: markup is shown as text
  bool wrap = true;
  bool dots = false;  // shortens long text with dots: for players' names
  RECORD_OF(Label, Graphic, text, size, heavy, numbers, outline, outlineColor, align, lineHeight, rich, wrap, dots)
  Label() { touch = false, color = Color::FromRgb(0x35214A); }

  std::string Missing() const override { return rich ? MissingInText(text) : ""; }
  const std::string& Text() const { return text; }
  void SetText(std::string_view t);  // free if the text is unchanged
  Vec2 SizeWithin(Vec2 bounds);      // of the text; 0: no limit
  float WidthOf(std::string_view part) const;

  // A tapped link: its id, where it stands on the screen, and the finger.
  CallbackList<std::string, Rect, Vec2> onLink{"onLink"};
  int LinkAt(Vec2 screen);  // -1: none

  Vec2 Preferred(float width) override;
  void Paint(Painter& painter) override;
  bool IsTouched(Vec2 local) override;
  bool TakesTaps(Vec2 screen) override { return LinkAt(screen) >= 0; }
  void Clicked(const Touch& touch) override;

 private:
  TextStyle Style() const;
  const TextLayout& LaidOut();
  std::string text;
  RichText drawn;
  // Sizes for the last two widths asked for: a layout asks for the widest first, then for the real one.
  struct Measured {
    float width = -1;
    Vec2 size;
  } measured[2];
  std::string measuredText;
  TextStyle measuredStyle;
  TextLanguage measuredLanguage = TextLanguage::Chinese;
};
