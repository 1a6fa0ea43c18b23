#include <gtest/gtest.h>

#include <string>

#include "base/Utf8.h"

std::u32string Decoded(std::string_view text) {
  std::u32string out;
  while (!text.empty()) out += NextCharacter(text);
  return out;
}

TEST(Utf8Test, DecodesValidTextAndReplacesInvalidBytes) {
  const std::pair<std::string_view, std::u32string_view> cases[] = {
      {"aé灯🕯", U"aé灯🕯"},           {"\xE7\x81", U"\uFFFD"},        // cut off at the end
      {"\xE7\x81x", U"\uFFFDx"},                                       // the next letter is not lost
      {"\x80\xFFz", U"\uFFFD\uFFFDz"}, {"\xC0\xAF", U"\uFFFD\uFFFD"},  // an overlong slash
      {"\xE0\x80\xAF", U"\uFFFD"},     {"\xED\xA0\x80", U"\uFFFD"},    // lone surrogate
      {"\xF4\x90\x80\x80", U"\uFFFD"},                                 // beyond the last character
  };
  for (auto [bytes, expected] : cases) EXPECT_EQ(Decoded(bytes), expected) << bytes;
}
