#include "base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

namespace {
template <class F>
std::string ShortestDecimal(F v) {
  if (!std::isfinite(v)) return std::isnan(v) ? "NaN" : v < 0 ? "-Infinity" : "Infinity";
  char text[400];  // the largest double has 309 digits
  return {text, std::to_chars(text, text + sizeof text, v, std::chars_format::fixed).ptr};
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// A number as decimal digits, so that it is rounded as it is written.
class Decimal {
 public:
  explicit Decimal(std::string_view text) {
    isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    size_t point = text.find('.');
    whole = text.substr(0, point);
    if (point != text.npos) fraction = text.substr(point + 1);
  }
  void TimesHundred() {
    fraction.resize(std::max<size_t>(fraction.size(), 2), '0');
    whole += fraction.substr(0, 2);
    fraction.erase(0, 2);
  }
  void Round(size_t places, bool halfToEven) {
    if (fraction.size() <= places) return;
    std::string rest = fraction.substr(places);
    fraction.resize(places);
    std::string& last = places ? fraction : whole;
    bool isHalf = rest.find_first_not_of('0', 1) == rest.npos && rest[0] == '5';
    bool isEven = (last.back() - '0') % 2 == 0;
    if (rest[0] >= '5' && !(halfToEven && isHalf && isEven)) Increment();
  }
  std::string Text(size_t fewestWhole, size_t fewestPlaces, bool isGrouped) const {
    std::string head = whole.substr(std::min(whole.find_first_not_of('0'), whole.size()));
    head.insert(0, fewestWhole > head.size() ? fewestWhole - head.size() : 0, '0');
    std::string tail = fraction;
    tail.resize(std::max(tail.size(), fewestPlaces), '0');
    while (tail.size() > fewestPlaces && tail.back() == '0') tail.pop_back();
    if (isGrouped)
      for (int i = static_cast<int>(head.size()) - 3; i > 0; i -= 3) head.insert(i, 1, ',');
    bool isZero = (head + tail).find_first_not_of("0,") == std::string::npos;
    return (isNegative && !isZero ? "-" : "") + head + (tail.empty() ? "" : "." + tail);
  }

 private:
  void Increment() {
    for (std::string* digits : {&fraction, &whole})
      for (size_t i = digits->size(); i-- > 0;) {
        if ((*digits)[i] != '9') {
          (*digits)[i]++;
          return;
        }
        (*digits)[i] = '0';
      }
    whole.insert(0, 1, '1');
  }
  bool isNegative;
  std::string whole, fraction;
};

// F2, D4, P0, N1: a letter and how many digits.
std::optional<std::string> Standard(Decimal number, std::string_view format) {
  char kind = format.front() & ~32;  // f is F
  std::string_view digits = format.substr(1);
  if (std::string_view("FDPN").find(kind) == std::string_view::npos || digits.size() > 2) return std::nullopt;
  if (!std::all_of(digits.begin(), digits.end(), IsDigit)) return std::nullopt;
  size_t count = kind == 'D' ? 1 : 2;
  std::from_chars(digits.data(), digits.data() + digits.size(), count);
  if (kind == 'P') number.TimesHundred();
  number.Round(kind == 'D' ? 0 : count, kind == 'D');
  if (kind == 'D') return number.Text(std::max<size_t>(count, 1), 0, false);
  return number.Text(1, count, kind != 'F') + (kind == 'P' ? " %" : "");
}

// 00, 0.##, #,##0.0%: the digits stand where the pattern has them, everything else is copied.
std::string Picture(Decimal number, std::string_view format) {
  constexpr std::string_view Digits = "0#.,";
  size_t first = format.find_first_of(Digits), last = format.find_last_of(Digits);
  if (first == format.npos) return std::string(format);
  std::string_view digits = format.substr(first, last + 1 - first);
  size_t point = std::min(digits.find('.'), digits.size());
  std::string_view whole = digits.substr(0, point), places = digits.substr(point);
  if (format.find('%') != format.npos) number.TimesHundred();
  number.Round(places.empty() ? 0 : places.size() - 1, false);
  std::string text = number.Text(std::count(whole.begin(), whole.end(), '0'),
                                 std::count(places.begin(), places.end(), '0'), whole.find(',') != whole.npos);
  return std::string(format.substr(0, first)) + text + std::string(format.substr(last + 1));
}

// Appends the value for a leading "{0:F2}". Returns the length of the placeholder, or 0 if no value fits it.
size_t Place(std::string_view text, std::span<const FormatArgument> values, std::string& out) {
  size_t index = 0, end = text.find('}');
  auto [rest, error] = std::from_chars(text.data() + 1, text.data() + text.size(), index);
  if (end == text.npos || error != std::errc{} || index >= values.size()) return 0;
  std::string_view format = text.substr(rest - text.data(), text.data() + end - rest);
  if (!format.empty() && format.front() != ':') return 0;
  out += format.size() > 1 ? FormatNumber(values[index], format.substr(1)) : values[index].text;
  return end + 1;
}
}  // namespace

FormatArgument::FormatArgument(float v) : text(ShortestDecimal(v)), isNumber(std::isfinite(v)) {}
FormatArgument::FormatArgument(double v) : text(ShortestDecimal(v)), isNumber(std::isfinite(v)) {}

std::string FormatNumber(const FormatArgument& number, std::string_view format) {
  if (!number.isNumber || format.empty()) return number.text;
  Decimal decimal(number.text);
  auto text = Standard(decimal, format);
  return text ? *text : Picture(decimal, format);
}

std::string FormatTextWith(std::string_view text, std::span<const FormatArgument> values) {
  std::string out;
  while (!text.empty()) {
    size_t taken = text.front() == '{' ? Place(text, values, out) : 0;
    if (!taken) {
      out += text.front();
      taken = text.starts_with("{{") || text.starts_with("}}") ? 2 : 1;  // a doubled brace means the brace itself
    }
    text.remove_prefix(taken);
  }
  return out;
}
