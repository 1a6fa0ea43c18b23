#pragma once
// Builds JSON text piece by piece, for Json::Write and WriteJson.
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class Json;

class JsonWriter {
 public:
  explicit JsonWriter(bool isPretty = false) : isPretty(isPretty) {}
  std::string text;

  void Open(char bracket);
  void Close(char bracket);
  void Key(std::string_view name);  // before each value of an object
  void Value(std::nullptr_t);
  void Value(bool v);
  void Value(int64_t v);
  void Value(double v);
  void Value(float v);  // 0.1f as 0.1
  void Value(const std::string& v);
  void Value(const Json& v);

 private:
  void Begin();  // comma and line before a key or an element
  void BreakLine();
  void Quote(std::string_view v);
  template <class F>
  void Fraction(F v);
  bool isPretty, isFirst = true, isAfterKey = false;
  size_t depth = 0;
};
