#pragma once
// Parses the markup of labels into characters and their styles:
//
//   <color=#69FF80>..</color> or a name of the palette   <size=44>..</size>   <b>..</b>   <u>..</u>   <br>
//   <link="id">..</link>   <style="Hyperlink">..</style>   <sprite name="Fire"/>
//
// Quotes are optional, and `</color=>` closes too. Anything that is not a valid tag is shown as text; parsing never
// fails.
#include <string>
#include <string_view>
#include <vector>

#include "ui/text/TextStyle.h"

struct TextRun {  // the style of adjacent characters
  float size = 0;
  TextWeight weight = TextWeight::Medium;
  Color color;
  bool isUnderlined = false;
  int link = -1;  // indices in MarkedText
  int sprite = -1;
};
struct MarkedText {
  static constexpr char32_t SpriteMark = 0xFFFC;  // stands for a sprite among the characters
  struct Character {
    char32_t code;
    int run;
  };
  std::vector<Character> characters;
  std::vector<TextRun> runs;
  std::vector<std::string> links, sprites;
};

// Overwrites `out` and reuses its memory.
void ReadMarkup(std::string_view markup, const TextStyle& style, MarkedText& out);

// The named styles of texts: `text-styles.txt` of the content has one a line, its name and the tags it stands for.
bool HasTextStyle(std::string_view name);
