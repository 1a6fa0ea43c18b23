#include "base/JsonWriter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "base/Json.h"

void JsonWriter::Begin() {
  if (!isAfterKey && depth > 0) {
    if (!isFirst) text += ',';
    BreakLine();
  }
  isFirst = isAfterKey = false;
}
void JsonWriter::BreakLine() {
  if (isPretty) text.append(1, '\n').append(2 * depth, ' ');
}

void JsonWriter::Open(char bracket) {
  Begin();
  text += bracket;
  depth++;
  isFirst = true;
}
void JsonWriter::Close(char bracket) {
  depth--;
  if (!isFirst) BreakLine();
  text += bracket;
  isFirst = false;
}
void JsonWriter::Key(std::string_view name) {
  Begin();
  Quote(name);
  text += isPretty ? ": " : ":";
  isAfterKey = true;
}

void JsonWriter::Value(std::nullptr_t) {
  Begin();
  text += "null";
}
void JsonWriter::Value(bool v) {
  Begin();
  text += v ? "true" : "false";
}
void JsonWriter::Value(int64_t v) {
  Begin();
  fmt::format_int digits(v);
  text.append(digits.data(), digits.size());
}
template <class F>
void JsonWriter::Fraction(F v) {
  if (!std::isfinite(v)) return Value(nullptr);  // JSON has no word for it
  Begin();
  char digits[32];
  char* end = fmt::format_to(digits, "{}", v);
  bool looksWhole = std::none_of(digits, end, [](char c) { return c == '.' || c == 'e'; });
  text.append(digits, end).append(looksWhole ? ".0" : "");  // stays a fraction when it is read again
}
void JsonWriter::Value(double v) { Fraction(v); }
void JsonWriter::Value(float v) { Fraction(v); }
void JsonWriter::Value(const std::string& v) {
  Begin();
  Quote(v);
}

void JsonWriter::Quote(std::string_view v) {
  auto isPlain = [](unsigned char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; };
  if (std::all_of(v.begin(), v.end(), isPlain))
    text.append(1, '"').append(v).append(1, '"');
  else  // broken UTF-8 is replaced: written as it is, it would make the whole file unreadable
    text += nlohmann::json(v).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void JsonWriter::Value(const Json& json) {
  if (auto* v = json.As<bool>()) return Value(*v);
  if (auto* v = json.As<int64_t>()) return Value(*v);
  if (auto* v = json.As<double>()) return Value(*v);
  if (auto* v = json.As<std::string>()) return Value(*v);
  if (auto* v = json.As<Json::Array>()) {
    Open('[');
    for (const Json& item : *v) Value(item);
    return Close(']');
  }
  if (auto* v = json.As<Json::Object>()) {
    Open('{');
    for (const auto& [name, member] : *v) {
      Key(name);
      Value(member);
    }
    return Close('}');
  }
  Value(nullptr);
}
