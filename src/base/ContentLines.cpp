#include "base/ContentLines.h"

#include <algorithm>

#include "base/Record.h"

namespace {
// Whether a quotation begins or ends at i. Inside `these`, " is an ordinary character, and vice versa.
bool IsQuote(std::string_view line, size_t i, char quote) {
  if (line[i] != '"' && line[i] != '`') return false;
  return quote ? line[i] == quote && (quote == '`' || line[i - 1] != '\\') : true;
}

int OpenBrackets(std::string_view line) {
  int depth = 0;
  char quote = 0;
  for (size_t i = 0; i < line.size(); i++) {
    char c = line[i];
    if (IsQuote(line, i, quote)) quote = quote ? 0 : c;
    if (quote) continue;
    depth += (c == '[' || c == '{' || c == '(') - (c == ']' || c == '}' || c == ')');
  }
  return depth;
}
}  // namespace

std::string_view WithoutComment(std::string_view line) {
  char quote = 0;  // the closing quote; 0 outside quotes
  for (size_t i = 0; i < line.size(); i++) {
    if (IsQuote(line, i, quote)) quote = quote ? 0 : line[i];
    bool begins = line[i] == '#' && (i + 1 == line.size() || line[i + 1] == ' ') && (!i || line[i - 1] == ' ');
    if (begins && !quote) return line.substr(0, i);
  }
  return line;
}

std::vector<ContentLine> ContentLines(std::string_view file) {
  std::vector<ContentLine> lines;
  std::string line;
  int number = 0, begun = 0;
  while (!file.empty()) {
    size_t end = std::min(file.find('\n'), file.size());
    number++;
    if (line.empty()) begun = number;
    line += WithoutComment(file.substr(0, end));
    file.remove_prefix(std::min(end + 1, file.size()));
    const bool isOpen = OpenBrackets(line) > 0;
    if (isOpen && !file.empty()) continue;
    line.erase(line.find_last_not_of(' ') + 1);  // blanks before a comment
    size_t indent = line.find_first_not_of(' ');
    if (indent != line.npos) lines.push_back({begun, indent, line.substr(indent), isOpen});
    line.clear();
  }
  return lines;
}

std::string_view NextWord(std::string_view& line) {
  std::string_view word;
  while (word.empty() && !line.empty()) word = NextPart(line, ' ');
  return word;
}
