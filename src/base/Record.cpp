#include "base/Record.h"

#include <fmt/ranges.h>

#include <charconv>
#include <cstring>
#include <memory>
#include <ranges>
#include <stdexcept>

#include "base/Utf8.h"

namespace {
[[noreturn]] void Fail(std::string_view text, std::string_view wanted) {
  throw std::invalid_argument(fmt::format("'{}' is not {}", text, wanted));
}

template <class N>
N Number(std::string_view text) {
  N value{};
  if (text.starts_with('+')) text.remove_prefix(1);
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc{} || end != text.data() + text.size()) Fail(text, "a valid number");
  return value;
}

std::string Unquoted(std::string_view text) {
  if (text.starts_with('`')) return std::string(Inside(text, '`', '`'));
  if (!text.starts_with('"')) return std::string(text);
  text = Inside(text, '"', '"');
  std::string out;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] != '\\' || i + 1 == text.size())
      out += text[i];
    else
      out += text[++i] == 'n' ? '\n' : text[i];
  }
  return out;
}

int ReadEnum(const Type& type, std::string_view text) {
  int value = 0;
  while (!text.empty()) {
    std::string_view name = NextPart(text, '|');
    auto item = EnumValue(type.items, name);
    if (!item)
      Fail(name, fmt::format("one of {}", fmt::join(type.items | std::views::transform(&EnumItem::name), ", ")));
    value |= *item;
  }
  return value;
}

void ReadFloats(const Type& type, float* out, std::string_view text) {
  size_t count = type.size / sizeof(float), i = 0;
  if (std::optional<Color> color = count == 4 ? ParseColor(text) : std::nullopt) {
    std::memcpy(out, &*color, sizeof *color);
    return;
  }
  if (text.starts_with('#')) Fail(text, "a colour such as #RRGGBB or #RRGGBBAA");
  std::string_view whole = text;
  if (text.starts_with('(')) text = Inside(text, '(', ')');
  while (!text.empty() && i < count) out[i++] = Number<float>(NextPart(text, ','));
  if (i == 1 && count == 3)
    out[1] = out[2] = out[0];  // one number for all three: a scale
  else if (i != count && !(i == 3 && count == 4))
    Fail(whole, fmt::format("a vector of {} numbers", count));
  if (!text.empty()) Fail(whole, fmt::format("a vector of {} numbers", count));
}

// Members by name, or the first ones without names in the order of the record: {30, level=2}.
void ReadRecord(const Type& type, void* value, std::string_view text) {
  text = Inside(text, '{', '}');
  for (size_t i = 0; !text.empty(); i++) {
    std::string_view whole = NextPart(text, ','), member = whole, name = NextPart(member, '=');
    bool isNamed = name.size() < whole.size();
    const Field* field = isNamed ? FindField(type, name) : i < type.fields.size() ? &type.fields[i] : nullptr;
    if (!field) Fail(name, "a field of this record");
    ReadText(field->type(), field->In(value), isNamed ? member : whole);
  }
}

void ReadMap(const Type& type, void* value, std::string_view text) {
  text = Inside(text, '{', '}');
  type.clear(value);
  while (!text.empty()) {
    std::string_view member = NextPart(text, ','), name = NextPart(member, '=');
    std::unique_ptr<void, void (*)(void*)> key(type.make(), type.discard);
    ReadText(type.key(), key.get(), name);
    ReadText(type.element(), type.entry(value, key.get()), member);
  }
}

void ReadList(const Type& type, void* value, std::string_view text) {
  text = Inside(text, '[', ']');
  type.clear(value);
  for (size_t i = 0; !text.empty(); i++) ReadText(type.element(), type.at(value, i), NextPart(text, ','));
}

std::string Quoted(const std::string& text) {
  std::string out = "\"";
  for (char c : text) {
    if (c == '"' || c == '\\') out += '\\';
    if (c == '\n')
      out += "\\n";
    else
      out += c;
  }
  return out + '"';
}

std::string WriteEnum(const Type& type, const void* value) {
  int number = *static_cast<const int*>(value);
  std::string_view name = EnumName(type.items, number);
  return name.empty() ? std::to_string(number) : std::string(name);
}

std::string WriteFloats(const Type& type, const float* v) {
  std::string out = "(";
  for (size_t i = 0; i < type.size / sizeof(float); i++) out += fmt::format("{}{}", i ? "," : "", v[i]);
  return out + ")";
}

std::string WriteRecord(const Type& type, const void* value) {
  std::string out;
  EachField(type, [&](const Field& f) {
    out += fmt::format("{}{}={}", out.empty() ? "" : ", ", f.name, WriteText(f.type(), f.In(value)));
  });
  return "{" + out + "}";
}

std::string WriteMap(const Type& type, const void* value) {
  std::string out;
  EachEntry(type, value, [&](const void* k, const void* v) {
    out += fmt::format("{}{}={}", out.empty() ? "" : ", ", WriteText(type.key(), k), WriteText(type.element(), v));
  });
  return "{" + out + "}";
}

std::string WriteList(const Type& type, const void* value) {
  std::string out;
  for (size_t i = 0; i < type.count(value); i++)
    out += (i ? ", " : "") + WriteText(type.element(), type.at(const_cast<void*>(value), i));
  return "[" + out + "]";
}
}  // namespace

void StoreInteger(const Type& type, void* p, int64_t v) {
  int bits = static_cast<int>(type.size) * 8;
  bool fits = type.kind == Type::Unsigned
                  ? v >= 0 && (bits == 64 || v >> bits == 0)
                  : bits == 64 || (v >= -(int64_t{1} << (bits - 1)) && v < int64_t{1} << (bits - 1));
  if (!fits) Fail(std::to_string(v), "in the range of this field");
  std::memcpy(p, &v, type.size);  // little endian: the lower bytes come first
}

int64_t LoadInteger(const Type& type, const void* p) {
  int64_t v = 0;
  std::memcpy(&v, p, type.size);
  int unused = 64 - static_cast<int>(type.size) * 8;
  return type.kind == Type::Int ? static_cast<int64_t>(static_cast<uint64_t>(v) << unused) >> unused : v;
}

// The place of the quote that closes the one at `begin`, or the end of the text.
static size_t EndOfQuote(std::string_view text, size_t begin) {
  const char quote = text[begin];
  size_t i = begin + 1;
  for (; i < text.size() && text[i] != quote; i++)
    if (quote == '"' && text[i] == '\\') i++;  // an escaped quote is part of the text
  return i;
}

std::string_view NextPart(std::string_view& text, char separator) {
  int depth = 0;  // of brackets
  size_t i = 0;
  for (; i < text.size(); i++) {
    const char c = text[i];
    if (c == '"' || c == '`')
      i = EndOfQuote(text, i);
    else if (c == '[' || c == '{' || c == '(')
      depth++;
    else if (c == ']' || c == '}' || c == ')')
      depth--;
    else if (c == separator && !depth)
      break;
  }
  std::string_view part = text.substr(0, i);
  text = i < text.size() ? text.substr(i + 1) : std::string_view{};
  return Trimmed(part);
}

std::string_view Inside(std::string_view text, char open, char close) {
  if (text.size() < 2 || text.front() != open || text.back() != close)
    throw std::invalid_argument(fmt::format("'{}' is not enclosed in {} and {}", text, open, close));
  return Trimmed(text.substr(1, text.size() - 2));
}

namespace {
std::map<std::string, Color, std::less<>>& Palette() {
  static std::map<std::string, Color, std::less<>> palette = {
      {"red", Color::FromRgb(0xFF0000)},    {"white", Color::FromRgb(0xFFFFFF)}, {"black", Color::FromRgb(0x000000)},
      {"yellow", Color::FromRgb(0xFFFF00)}, {"green", Color::FromRgb(0x008000)}, {"blue", Color::FromRgb(0x0000FF)},
      {"orange", Color::FromRgb(0xFFA500)}};
  return palette;
}
}  // namespace
void DefineColor(std::string name, Color color) { Palette()[std::move(name)] = color; }
std::optional<Color> NamedColor(std::string_view name) {
  auto found = Palette().find(name);
  return found == Palette().end() ? std::nullopt : std::optional(found->second);
}
std::optional<Color> ParseColor(std::string_view text) {
  if (!text.starts_with('#')) return NamedColor(text);
  uint32_t hex = 0;
  auto end = std::from_chars(text.data() + 1, text.data() + text.size(), hex, 16).ptr;
  if ((text.size() != 7 && text.size() != 9) || end != text.data() + text.size()) return {};
  return text.size() == 9 ? Color::FromRgb(hex >> 8, (hex & 255) / 255.f) : Color::FromRgb(hex);
}

std::string_view EnumName(std::span<const EnumItem> items, int value) {
  for (const EnumItem& item : items)
    if (item.value == value) return item.name;
  return {};
}

std::optional<int> EnumValue(std::span<const EnumItem> items, std::string_view name) {
  for (const EnumItem& item : items)
    if (item.name == name) return item.value;
  return std::nullopt;
}

const Field* FindField(const Type& record, std::string_view name) {
  for (const Field& field : record.fields)
    if (field.name == name) return &field;
  return record.base ? FindField(*record.base(), name) : nullptr;
}

void ReadText(const Type& type, void* value, std::string_view text) {
  text = Trimmed(text);
  switch (type.kind) {
    case Type::Bool:
      if (text != "true" && text != "false") Fail(text, "true or false");
      *static_cast<bool*>(value) = text == "true";
      break;
    case Type::Int:
    case Type::Unsigned:
      StoreInteger(type, value, Number<int64_t>(text));
      break;
    case Type::Float:
      if (type.size == sizeof(float))
        *static_cast<float*>(value) = Number<float>(text);
      else
        *static_cast<double*>(value) = Number<double>(text);
      break;
    case Type::Text:
      *static_cast<std::string*>(value) = Unquoted(text);
      break;
    case Type::Enum:
      *static_cast<int*>(value) = ReadEnum(type, text);
      break;
    case Type::Floats:
      ReadFloats(type, static_cast<float*>(value), text);
      break;
    case Type::List:
      ReadList(type, value, text);
      break;
    case Type::Map:
      ReadMap(type, value, text);
      break;
    case Type::Optional:
      if (text == "none")
        type.clear(value);
      else
        ReadText(type.element(), type.at(value, 0), text);
      break;
    case Type::Record:
      ReadRecord(type, value, text);
      break;
    case Type::Custom:
      if (!type.fromText(value, text)) Fail(text, "in the format of this field");
      break;
    case Type::Link:
      Fail(text, "allowed here: only a field of a component, or a list in it, can link to a node");
  }
}

std::string WriteText(const Type& type, const void* value) {
  switch (type.kind) {
    case Type::Bool:
      return *static_cast<const bool*>(value) ? "true" : "false";
    case Type::Int:
    case Type::Unsigned:
      return std::to_string(LoadInteger(type, value));
    case Type::Float:
      return type.size == sizeof(float) ? fmt::format("{}", *static_cast<const float*>(value))
                                        : fmt::format("{}", *static_cast<const double*>(value));
    case Type::Text:
      return Quoted(*static_cast<const std::string*>(value));
    case Type::Enum:
      return WriteEnum(type, value);
    case Type::Floats:
      return WriteFloats(type, static_cast<const float*>(value));
    case Type::List:
      return WriteList(type, value);
    case Type::Map:
      return WriteMap(type, value);
    case Type::Optional:
      return type.count(value) ? WriteText(type.element(), type.at(const_cast<void*>(value), 0)) : "none";
    case Type::Record:
      return WriteRecord(type, value);
    case Type::Custom:
      return type.toText(value);
    case Type::Link:
      return "link";
  }
  return {};
}
