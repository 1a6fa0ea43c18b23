#include "ui/text/RichText.h"

#include <fmt/format.h>

#include "ui/SpriteSheet.h"
#include "ui/text/GlyphPages.h"
#include "ui/text/Markup.h"

namespace {
// Letters are placed on whole pixels, or they would look blurred.
void AddLetters(const TextLayout& layout, float scale, float outline, const Color* color,
                std::vector<PlacedGlyph>& out) {
  for (const PlacedLetter& letter : layout.letters) {
    const GlyphPicture& picture = GlyphPages::Find(letter.glyph, letter.size * scale, outline * scale);
    if (picture.uv.w == 0) continue;
    float x = std::round(letter.pen.x * scale) + picture.box.x, y = std::round(letter.pen.y * scale) + picture.box.y;
    out.push_back({{x / scale, y / scale, picture.box.w / scale, picture.box.h / scale},
                   picture.uv,
                   color ? *color : letter.color,
                   picture.page});
  }
}

void AddUnderlines(const TextLayout& layout, std::vector<PlacedGlyph>& out) {
  for (const TextLine& line : layout.underlines) {
    PagePlace solid = GlyphPages::Solid();
    out.push_back({line.box, solid.uv, line.color, solid.page});
  }
}

void AddSprites(const TextLayout& layout, std::vector<PlacedGlyph>& out) {
  for (const TextPicture& picture : layout.pictures)
    if (const Sprite* sprite = SpriteSheet::Find(picture.name)) {
      const PackedSprite& packed = SpriteSheet::Pack(*sprite);
      if (packed.uv.w > 0) out.push_back({picture.box, packed.uv, Color{}, packed.page, true});
    }
}

// What was meant as a tag but would be shown, such as "<colr"; empty if there is none.
std::string UnknownTag(const MarkedText& text) {
  std::string tag;
  for (const auto& [code, run] : text.characters) {
    bool isLetter = (code >= 'a' && code <= 'z') || code == '/';
    if (code == '<')
      tag = "<";
    else if (!tag.empty() && isLetter)
      tag += static_cast<char>(code);
    else if (tag.size() > 1 && tag != "<linktag")  // the game replaces these before it shows the text
      return tag;
    else
      tag.clear();
  }
  return "";
}
}  // namespace

std::string MissingInText(std::string_view markup) {
  MarkedText text;
  ReadMarkup(markup, {}, text);
  for (const std::string& sprite : text.sprites)
    if (!SpriteSheet::Find(sprite)) return "sprite '" + sprite + "'";
  if (std::string tag = UnknownTag(text); !tag.empty()) return "valid tag at '" + tag + "'";
  for (const auto& [code, run] : text.characters) {
    if (code < ' ' || code == MarkedText::SpriteMark) continue;
    const FontGlyph glyph = Fonts::Find(code, TextWeight::Medium, Fonts::Language());
    if (glyph.isKnown && !glyph.index) return fmt::format("letter U+{:04X} in the fonts", static_cast<uint32_t>(code));
  }
  return "";
}

void RichText::Set(std::string_view text) {
  if (text == markup) return;
  markup = text;
  isLaidOut = false;
}

void RichText::SetStyle(const TextStyle& changed) {
  if (changed == style) return;
  style = changed;
  isLaidOut = false;
}

const TextLayout& RichText::Layout(Vec2 box) {
  if (isLaidOut && box == laidBox && laidLanguage == Fonts::Language()) return layout;
  laidBox = box;
  laidLanguage = Fonts::Language();
  layout = LayOutText(markup, style, box, laidLanguage);
  isLaidOut = true;
  drawnScale = 0;
  return layout;
}

const std::vector<PlacedGlyph>& RichText::Glyphs(Vec2 box, float pixelsPerUnit) {
  Layout(box);
  if (drawnScale == pixelsPerUnit && drawnEdition == GlyphPages::Edition()) return glyphs;
  drawnScale = pixelsPerUnit;
  drawnEdition = GlyphPages::Edition();
  glyphs.clear();
  if (style.outline > 0) AddLetters(layout, pixelsPerUnit, style.outline, &style.outlineColor, glyphs);
  AddLetters(layout, pixelsPerUnit, 0, nullptr, glyphs);
  AddUnderlines(layout, glyphs);
  AddSprites(layout, glyphs);
  return glyphs;
}
