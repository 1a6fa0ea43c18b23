#pragma once
// The game's font family: two weights, each with one file for Chinese and one for Japanese letter shapes. A character
// missing in the language's own file comes from the other, so that players' names may mix both. This only measures
// letters; GlyphPages draws them.
#include <cstdint>

struct FT_FaceRec_;

enum class TextLanguage : uint8_t { Chinese, Japanese };  // English: as Chinese
enum class TextWeight : uint8_t { Medium, Black };

struct FontGlyph {
  float advance = 0;   // at font size 1
  uint16_t index = 0;  // in the font file; 0: the fonts lack the character
  uint8_t face = 0;
  bool isKnown = false;  // false: guessed, as a font could not be read
};

namespace Fonts {
constexpr float Ascent = 1.16f, Descent = 0.288f;  // of a line above and below its baseline

// Decides the shape of letters in all texts. Localization sets it.
TextLanguage Language();
void SetLanguage(TextLanguage language);

FontGlyph Find(char32_t code, TextWeight weight, TextLanguage language);
FT_FaceRec_* Face(int face);  // null when its file cannot be read
}  // namespace Fonts
