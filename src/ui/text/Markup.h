#pragma once
// Reads the markup of labels into characters and the looks they have:
//
//   <color=#69FF80>..</color> or a name of the palette   <size=44>..</size>   <b>..</b>   <u>..</u>   <br>
//   <link="id">..</link>   <style="Hyperlink">..</style>   <sprite name="Fire"/>
//
// Quotes may be left out, and `</color=>` closes too. What is no tag is shown as it stands; nothing a text holds can
// fail.
#include <string>
#include <string_view>
#include <vector>

#include "ui/text/TextStyle.h"

struct TextRun {  // how neighbouring characters look
  float size = 0;
  TextWeight weight = TextWeight::Medium;
  Color color;
  bool isUnderlined = false;
  int link = -1;  // numbers in MarkedText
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

// Replaces what `out` held; its memory is used again.
void ReadMarkup(std::string_view markup, const TextStyle& style, MarkedText& out);

// The named styles of texts: `text-styles.txt` of the content has one a line, its name and the tags it stands for.
bool HasTextStyle(std::string_view name);
