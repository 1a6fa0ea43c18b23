#pragma once
// Reading UTF-8 that players, servers and translators wrote: broken bytes give U+FFFD and never more than one character
// is lost for them.
#include <string_view>

std::string_view Trimmed(std::string_view text, std::string_view blanks = " \t\r\n");

// Takes the first character off the text, which must not be empty.
char32_t NextCharacter(std::string_view& text);
