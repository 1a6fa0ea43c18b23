#include "ui/text/Fonts.h"

#include <ft2build.h>

#include <array>
#include <memory>
#include <string>

#include "base/Log.h"
#include "engine/Content.h"
#include FT_FREETYPE_H
#include FT_ADVANCES_H

namespace {
constexpr std::array Files = {"chinese-medium", "chinese-black", "japanese-medium", "japanese-black"};
constexpr int Weights = 2;

struct Cut {
  FT_Face face = nullptr;
  std::string triedFolder;
  std::array<std::unique_ptr<std::array<FontGlyph, 256>>, 256> glyphs;  // by the upper and lower byte of the character
};
std::array<Cut, Files.size()> cuts;
TextLanguage language = TextLanguage::Chinese;

FT_Library Library() {
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) Log::Error("FreeType cannot be initialized");
    return made;
  }();
  return library;
}

// A guess that keeps the layout sensible where the content has no fonts.
FontGlyph Guess(char32_t code, int cut) { return {code < 0x2E80 ? 0.55f : 1, 0, uint8_t(cut)}; }

FontGlyph Look(char32_t code, int cut) {
  int other = (cut + Weights) % int(cuts.size());
  for (int face : {cut, other}) {
    FT_Face from = Fonts::Face(face);
    FT_UInt index = from ? FT_Get_Char_Index(from, code) : 0;
    if (!from || (!index && face != other)) continue;
    FT_Fixed advance = 0;
    FT_Get_Advance(from, index, FT_LOAD_NO_SCALE, &advance);
    return {float(advance) / from->units_per_EM, uint16_t(index), uint8_t(face), true};
  }
  return Guess(code, cut);
}
}  // namespace

TextLanguage Fonts::Language() { return language; }
void Fonts::SetLanguage(TextLanguage chosen) { language = chosen; }

FT_FaceRec_* Fonts::Face(int face) {
  Cut& cut = cuts[face];
  if (cut.face || cut.triedFolder == Content::Folder()) return cut.face;
  cut.triedFolder = Content::Folder();
  std::string file = cut.triedFolder + "/fonts/" + Files[face] + ".otf";
  if (FT_New_Face(Library(), file.c_str(), 0, &cut.face)) Log::Error("{} is not a readable font", file);
  return cut.face;
}

FontGlyph Fonts::Find(char32_t code, TextWeight weight, TextLanguage language) {
  if (code > 0xFFFF) code = 0xFFFD;  // none are in the fonts
  int cut = int(weight) + (language == TextLanguage::Japanese ? Weights : 0);
  auto& block = cuts[cut].glyphs[code >> 8];
  if (!block) block = std::make_unique<std::array<FontGlyph, 256>>();
  FontGlyph& glyph = (*block)[code & 255];
  if (!glyph.isKnown) glyph = Look(code, cut);
  return glyph;
}
