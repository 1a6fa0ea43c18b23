#pragma once
// Where a line may end, in Chinese, Japanese and English, and in texts that mix them.
#include <cstdint>
#include <vector>

#include "ui/text/Markup.h"

enum class Break : uint8_t {
  None,  // inside a word, or before a mark that must not begin a line
  Weak,  // splits what belongs together (number and unit, a link, a quoted name): a last resort
  Fair,  // between any two Chinese or Japanese characters
  Good,  // between words or phrases
};

// For each character whether a line may begin with it.
void FindBreaks(const MarkedText& text, std::vector<Break>& out);
