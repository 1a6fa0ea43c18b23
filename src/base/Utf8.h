#pragma once
// Reads UTF-8 from players, servers and translators: broken bytes become U+FFFD and cost at most one character.
#include <string_view>

std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n");

// Takes the first character off the text, which must not be empty.
char32_t NextCharacter(std::string_view& text);
