#pragma once
// JSON values of any shape, and records as JSON.
//
//   Json document = Json::Parse(text);                 // throws std::invalid_argument on bad JSON
//   int version = document.Get("version", 0);
//   document["bag"] = ToJson(bag);                     // any RECORD, list, map, enum
//   Bag bag = FromJson<Bag>(document["bag"]);          // throws, naming the member that does not fit
//   std::string text = document.Write();
//
// How records appear: members by name in the order of the record; enums and dates as numbers and ISO text; maps as
// objects with enum keys by name. Reading leaves missing members as they are and skips unknown ones: so old files open
// in new versions and new ones in old.
#include <cstdint>
#include <iosfwd>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Record.h"

class Json {
 public:
  using Array = std::vector<Json>;
  using Object = OrderedMap<std::string, Json>;

  // Constructors are in Json.cpp, since half the game includes this.
  Json();  // null
  Json(const Json&);
  Json(Json&&) noexcept;
  Json& operator=(Json) noexcept;
  ~Json();
  Json(std::nullptr_t) : Json() {}
  template <class B>
    requires std::is_same_v<B, bool>
  Json(B v) : value(v) {}
  template <class N>
    requires(std::is_integral_v<N> && !std::is_same_v<N, bool>)
  Json(N v) : value(static_cast<int64_t>(v)) {}
  Json(double v);
  Json(float v);  // 0.1f is written as 0.1
  Json(std::string v);
  Json(std::string_view v) : Json(std::string(v)) {}
  Json(const char* v) : Json(std::string(v)) {}
  Json(Array v);
  Json(Object v);
  bool operator==(const Json& o) const;

  // Parse throws beyond these limits, which no legitimate text reaches.
  static constexpr int DeepestLevel = 100;
  static constexpr size_t LongestText = 64 << 20;  // bytes
  static Json Parse(std::string_view text);
  enum Layout { Compact, Pretty };
  std::string Write(Layout layout = Compact) const;

  // The value as one of bool, int64_t, double, std::string, Array, Object; null when it is another.
  template <class T>
  const T* As() const {
    return std::get_if<T>(&value);
  }
  template <class T>
  T* As() {
    return std::get_if<T>(&value);
  }
  bool IsNull() const { return std::holds_alternative<std::monostate>(value); }
  bool IsEmpty() const;           // null, or an array or object without content
  const Array& Items() const;     // empty unless it is an array
  const Object& Members() const;  // empty unless it is an object

  const Json& operator[](std::string_view member) const;  // null when missing
  Json& operator[](std::string_view member);              // made when missing; other kinds of value become an object
  bool Erase(std::string_view member);

  // The member as that type, or the fallback when it is missing, null or cannot be read so.
  template <class T>
  T Get(std::string_view member, T fallback) const;
  std::string Get(std::string_view member, const char* fallback) const { return Get(member, std::string(fallback)); }

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, Array, Object> value;
};

void PrintTo(const Json& json, std::ostream* out);  // failed tests show values by it

Json ToJson(const Type& type, const void* value);
void FromJson(const Type& type, void* value, const Json& json);
// FromJson for documents of other versions. Members that do not fit keep their values, elements of lists and maps are
// left out; the result names them all.
std::vector<std::string> FromJsonLeniently(const Type& type, void* value, const Json& json);

// FromJson for hand-written files: unknown members are errors too.
void FromJsonStrictly(const Type& type, void* value, const Json& json);

template <class T>
Json ToJson(const T& value) {
  return ToJson(TypeOf<T>(), &value);
}
// ToJson and Write in one step, several times as fast because no Json is built.
std::string WriteJson(const Type& type, const void* value);
template <class T>
std::string WriteJson(const T& value) {
  return WriteJson(TypeOf<T>(), &value);
}
template <class T>
T FromJson(const Json& json) {
  T value{};
  FromJson(TypeOf<T>(), &value, json);
  return value;
}
template <class T>
T FromJsonStrictly(const Json& json) {
  T value{};
  FromJsonStrictly(TypeOf<T>(), &value, json);
  return value;
}

// A field of a record may be a Json.
template <>
struct RecordDetail::Make<Json> {
  static Type Get();
};

template <class T>
T Json::Get(std::string_view member, T fallback) const {
  const Json& json = (*this)[member];
  if (json.IsNull()) return fallback;
  try {
    return FromJson<T>(json);
  } catch (const std::exception&) {
    return fallback;
  }
}
