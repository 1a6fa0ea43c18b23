#include "base/Utf8.h"

std::string_view Trimmed(std::string_view text, std::string_view blanks) {
  const size_t first = text.find_first_not_of(blanks);
  return first == text.npos ? std::string_view{} : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

char32_t NextCharacter(std::string_view& text) {
  constexpr char32_t Broken = 0xFFFD;
  auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
  unsigned first = byte(0);
  size_t length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
  char32_t code = length <= 1 ? first : first & (0x7F >> length);
  size_t read = 1;
  for (; read < length && read < text.size() && (byte(read) & 0xC0) == 0x80; ++read)
    code = code << 6 | (byte(read) & 0x3F);
  text.remove_prefix(read);
  bool isLonger = (length == 3 && code < 0x800) || (length == 4 && code < 0x10000);  // an overlong encoding
  bool isSurrogate = code >= 0xD800 && code < 0xE000;
  return read < length || length == 0 || isLonger || isSurrogate || code > 0x10FFFF ? Broken : code;
}
