#include "engine/animation/Curve.h"

#include <fmt/format.h>

#include <stdexcept>

template <class T>
bool Keyed<T>::FromText(std::string_view text, Keyed& out) {
  out.keys.clear();
  if (!text.starts_with('[')) {
    out.keys.push_back({0, ReadText<T>(text), {}});
    return true;
  }
  text = Inside(text, '[', ']');
  while (!text.empty()) {
    std::string_view key = NextPart(text, ',');
    float time = ReadText<float>(NextPart(key, ' '));
    T value = ReadText<T>(NextPart(key, ' '));
    if (!out.keys.empty() && time < out.keys.back().time) throw std::invalid_argument("keys must be in order of time");
    out.keys.push_back({time, value, key.empty() ? std::nullopt : std::optional(ReadText<Ease>(key))});
  }
  return true;
}

template <class T>
std::string Keyed<T>::ToText() const {
  std::string text;
  for (const Key& key : keys)
    text += fmt::format("{}{} {}{}{}", text.empty() ? "" : ", ", key.time, WriteText(key.value), key.ease ? " " : "",
                        key.ease ? EnumName(*key.ease) : "");
  return "[" + text + "]";
}

template struct Keyed<float>;
template struct Keyed<Vec3>;
template struct Keyed<AnyValue>;
template struct Keyed<Color>;

bool AnyValue::FromText(std::string_view text, AnyValue& out) {
  if (text == "true" || text == "false")
    out = text == "true" ? 1.f : 0.f;
  else if (text.starts_with('#') || NamedColor(text))
    out = ReadText<Color>(text);
  else if (!text.starts_with('('))
    out = ReadText<float>(text);
  else {
    text = Inside(text, '(', ')');
    for (int i = 0; i < 4 && !text.empty(); i++) out.v[i] = ReadText<float>(NextPart(text, ','));
  }
  return true;
}

std::string AnyValue::ToText() const { return fmt::format("({},{},{},{})", v[0], v[1], v[2], v[3]); }
