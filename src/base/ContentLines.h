#pragma once
// The syntax that all content files share: comments after "# ", and lines that continue while a bracket is open.
#include <string>
#include <string_view>
#include <vector>

struct ContentLine {
  int number;     // where it begins, from 1
  size_t indent;  // blanks before it
  std::string text;
  bool isOpen;  // one of its brackets is never closed, so the rest of the file is in it
};
std::vector<ContentLine> ContentLines(std::string_view file);  // skips empty lines and comments

std::string_view WithoutComment(std::string_view line);  // "# " begins one, "#FFCC00" is a colour

// The next word or "quoted words", with the quotes; "" at the end.
std::string_view NextWord(std::string_view& line);
