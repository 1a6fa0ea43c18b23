#pragma once
// Reflection for records and enums: one description serves content files, tables, JSON, debug text and developer pages.
//
//   ENUM(ItemKind, None, Weapon = 3, Ring)
//   struct Affix { std::string key; float value = 0; RECORD(Affix, key, value) };
//   struct Item : Affix {
//     ItemKind kind = ItemKind::None;
//     std::vector<int> levels;
//     RECORD_OF(Item, Affix, kind, levels)
//   };
//
// A field may have another name in saved files, and may be left out of them when it is zero, false or empty:
//
//   static constexpr SavedAs Saved[] = {{"itemId", "id"}, {"isLocked", "isLocked", SavedAs::UnlessEmpty}};
//
// A record with `static constexpr bool IsSavedAsRow = true;` is a list in JSON, without names: its fields in order.
// When the last field is a list, its elements follow directly: ["Fire", 12.5, 3.0].
//
// A type with its own text form (a curve, a date) needs two members: `static bool FromText(std::string_view, T&)` and
// `std::string ToText() const`.
#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/ForEach.h"
#include "base/Math.h"
#include "base/Ref.h"

struct EnumItem {
  int value;
  std::string_view name;
};

struct SavedAs {
  enum When { Always, UnlessEmpty };
  const char* field;
  const char* name;
  When when = Always;
};

struct Type;
struct Field {
  const char* name;
  size_t offset;
  const Type& (*type)();
  SavedAs saved;
  void* In(void* record) const { return static_cast<char*>(record) + offset; }
  const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

// Operations on a value whose type is known only at run time. Functions that a kind does not need are null.
struct Type {
  // Link is a Ref, Custom a type with its own text form.
  enum Kind { Bool, Int, Unsigned, Float, Text, Enum, Floats, List, Map, Optional, Record, Link, Custom };
  Kind kind;
  size_t size = 0;                         // bytes; for Floats (vectors, colours) 4 for each number
  std::span<const EnumItem> items = {};    // Enum
  std::span<const Field> fields = {};      // Record: its own fields, without those of its base
  const Type* (*base)() = nullptr;         // Record
  bool isRow = false;                      // Record: see IsSavedAsRow
  const Type& (*element)() = nullptr;      // List, Map, Optional
  size_t (*count)(const void*) = nullptr;  // List, Map, Optional
  // Element i of a list or optional, made when i is one past the last.
  void* (*at)(void*, size_t i) = nullptr;
  void (*clear)(void*) = nullptr;
  const Type& (*key)() = nullptr;                    // Map
  void* (*entry)(void*, const void* key) = nullptr;  // Map: value of the key, made when missing
  // Map: see EachEntry.
  void (*each)(const void*, void* context, void (*visit)(void*, const void* key, const void* value)) = nullptr;
  void* (*make)() = nullptr;                            // Map keys: a new default value
  void (*discard)(void*) = nullptr;                     // deletes such a key
  bool (*link)(void* ref, Referable* to) = nullptr;     // Link: false when `to` is of another class
  Referable* (*linked)(const void* ref) = nullptr;      // Link
  void (*copy)(void* to, const void* from) = nullptr;   // every kind; null if it cannot be copied
  bool (*fromText)(void*, std::string_view) = nullptr;  // Custom
  std::string (*toText)(const void*) = nullptr;         // Custom
};

template <class T>
const Type& TypeOf();

// The field of that name in the record or its bases, or null.
const Field* FindField(const Type& record, std::string_view name);
// Calls f(field) for the fields of the bases first, then the record's own.
template <class F>
void EachField(const Type& record, F&& f) {
  if (record.base) EachField(*record.base(), f);
  for (const Field& field : record.fields) f(field);
}
// Calls f(key, value) for the entries of a map, in its order.
template <class F>
void EachEntry(const Type& map, const void* value, F f) {
  map.each(value, &f, [](void* call, const void* key, const void* entry) { (*static_cast<F*>(call))(key, entry); });
}

// Reads what a person writes in a content file: 12, 0.5, true, words or "quoted words", Weapon|Ring for an enum, 1,2,3
// or (1,2,3) for a vector, #RRGGBB or #RRGGBBAA for a colour, [a, b] for a list, {key=v} for a record or map. Throws
// std::invalid_argument with a message that quotes the wrong part.
void ReadText(const Type& type, void* value, std::string_view text);
template <class T>
T ReadText(std::string_view text) {
  T value{};
  ReadText(TypeOf<T>(), &value, text);
  return value;
}
std::string WriteText(const Type& type, const void* value);
template <class T>
std::string WriteText(const T& value) {
  return WriteText(TypeOf<T>(), &value);
}

// Integers of any size. Storing throws std::invalid_argument when the value does not fit.
int64_t LoadInteger(const Type& type, const void* value);
void StoreInteger(const Type& type, void* value, int64_t number);

// Cuts text at a separator outside quotes and brackets and returns the part before it; text becomes the rest.
std::string_view NextPart(std::string_view& text, char separator);
// The text between the brackets of "[a, b]".
std::string_view Inside(std::string_view text, char open, char close);

// The palette: colours by name, for content and rich text.
void DefineColor(std::string name, Color color);
std::optional<Color> NamedColor(std::string_view name);
// "#RRGGBB", "#RRGGBBAA" or a name; none for anything else.
std::optional<Color> ParseColor(std::string_view text);

std::string_view EnumName(std::span<const EnumItem> items, int value);  // "" when unknown
std::optional<int> EnumValue(std::span<const EnumItem> items, std::string_view name);
template <class E>
std::string_view EnumName(E value) {
  return EnumName(EnumItems(E{}), static_cast<int>(value));
}
template <class E>
std::optional<E> EnumFrom(std::string_view name) {
  auto value = EnumValue(EnumItems(E{}), name);
  return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

namespace RecordDetail {
template <class T>
SavedAs SavingOf(const char* field) {
  if constexpr (requires { T::Saved; })
    for (const SavedAs& saved : T::Saved)
      if (std::string_view(saved.field) == field) return saved;
  return {field, field};
}
}  // namespace RecordDetail

#define RECORD(T, ...)                                                   \
  using RecordSelf = T;                                                  \
  static std::span<const Field> RecordFields() {                         \
    static const Field fields[] = {FOR_EACH(RECORD_FIELD, __VA_ARGS__)}; \
    return fields;                                                       \
  }
// RECORD in two parts, for headers that many files include: RECORD_DECLARE() in the class, RECORD_DEFINE(T, fields...)
// in its .cpp file.
#define RECORD_DECLARE() static std::span<const Field> RecordFields();
#define RECORD_DEFINE(T, ...)                                            \
  std::span<const Field> T::RecordFields() {                             \
    using RecordSelf = T;                                                \
    static const Field fields[] = {FOR_EACH(RECORD_FIELD, __VA_ARGS__)}; \
    return fields;                                                       \
  }
#define RECORD_OF(T, Base, ...) \
  using RecordBase = Base;      \
  RECORD(T, __VA_ARGS__)
#define RECORD_FIELD(m) \
  {#m, offsetof(RecordSelf, m), &TypeOf<decltype(RecordSelf::m)>, RecordDetail::SavingOf<RecordSelf>(#m)},

#define ENUM(E, ...)                                                        \
  enum class E : int { __VA_ARGS__ };                                       \
  inline std::span<const EnumItem> EnumItems(E) {                           \
    using EnumSelf = E;                                                     \
    static constexpr EnumItem items[] = {FOR_EACH(ENUM_ITEM, __VA_ARGS__)}; \
    return items;                                                           \
  }
// For an enum whose values are bits: a | b, and Has(set, bit).
#define FLAGS(E)                                                                                        \
  constexpr E operator|(E a, E b) { return static_cast<E>(static_cast<int>(a) | static_cast<int>(b)); } \
  constexpr E operator&(E a, E b) { return static_cast<E>(static_cast<int>(a) & static_cast<int>(b)); } \
  constexpr E& operator|=(E& a, E b) { return a = a | b; }                                              \
  constexpr bool Has(E set, E bits) { return (static_cast<int>(set) & static_cast<int>(bits)) != 0; }
#define ENUM_ITEM(x) RecordDetail::Item((RecordDetail::Kept<EnumSelf>)EnumSelf::x, #x),

#include "base/RecordTypes.h"
