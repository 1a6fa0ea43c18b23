#pragma once
// Texts with placeholders, as translators write them: "{0} of {1:D2}, {2:P0}". Because the text is data, a mistake in
// it never throws: a placeholder without a value stays as it is written.
//
//   FormatText("Wave {0}, {1:0.##%}", 3, 0.125f)   ->  "Wave 3, 12.5%"
//
// Numbers: F2 two decimals; D4 an integer of at least four digits; N0 groups of thousands; P1 percent ("25.6 %"); or a
// pattern such as 00, 0.##, 0.#% where # is a digit that may be missing. Halves round away from zero, judged by the
// shortest decimal text (0.285 is a half); only D rounds them to the even neighbour.
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/Record.h"

// One value, ready to be placed: numbers as their shortest decimal text.
class FormatArgument {
 public:
  template <class N>
    requires std::is_integral_v<N>
  FormatArgument(N v) : text(std::to_string(v)), isNumber(true) {}
  FormatArgument(float v);
  FormatArgument(double v);
  FormatArgument(std::string v) : text(std::move(v)) {}
  FormatArgument(std::string_view v) : text(v) {}
  FormatArgument(const char* v) : text(v) {}
  template <class E>
    requires std::is_enum_v<E>
  FormatArgument(E v) : text(EnumName(v)) {}

  std::string text;
  bool isNumber = false;
};

std::string FormatNumber(const FormatArgument& number, std::string_view format);

std::string FormatTextWith(std::string_view text, std::span<const FormatArgument> values);
template <class... A>
std::string FormatText(std::string_view text, const A&... values) {
  return FormatTextWith(text, std::array<FormatArgument, sizeof...(A)>{FormatArgument(values)...});
}
