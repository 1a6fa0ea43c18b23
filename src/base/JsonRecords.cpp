#include <fmt/format.h>

#include <cmath>
#include <memory>
#include <span>
#include <stdexcept>

#include "base/Json.h"
#include "base/JsonTree.h"
#include "base/JsonWriter.h"

// ---- Records to JSON ----------------------------------------------------------------------------------------------

namespace {
bool IsJson(const Type& type) { return &type == &TypeOf<Json>(); }

// Writes a value of any described type to a JsonWriter or a JsonTree.
template <class Output>
class Describer {
 public:
  explicit Describer(Output& out) : out(out) {}

  void Value(const Type& type, const void* value) {
    switch (type.kind) {
      case Type::Bool:
        return out.Value(*static_cast<const bool*>(value));
      case Type::Int:
      case Type::Unsigned:
        return out.Value(LoadInteger(type, value));
      case Type::Enum:
        return out.Value(int64_t{*static_cast<const int*>(value)});
      case Type::Float:
        return type.size == sizeof(float) ? out.Value(*static_cast<const float*>(value))
                                          : out.Value(*static_cast<const double*>(value));
      case Type::Text:
        return out.Value(*static_cast<const std::string*>(value));
      case Type::Floats:
        return Floats(type, static_cast<const float*>(value));
      case Type::List:
        return List(type, value);
      case Type::Map:
        return Map(type, value);
      case Type::Optional:
        return type.count(value) ? Value(type.element(), type.at(const_cast<void*>(value), 0)) : out.Value(nullptr);
      case Type::Record:
        return type.isRow ? Row(type, value) : Record(type, value);
      case Type::Custom:
        return IsJson(type) ? out.Value(*static_cast<const Json*>(value)) : out.Value(type.toText(value));
      case Type::Link:
        return out.Value(nullptr);
    }
  }

 private:
  void Record(const Type& type, const void* value) {
    out.Open('{');
    EachField(type, [&](const Field& field) {
      const void* member = field.In(value);
      if (field.saved.when == SavedAs::UnlessEmpty && IsEmpty(field.type(), member)) return;
      out.Key(field.saved.name);
      Value(field.type(), member);
    });
    out.Close('}');
  }
  void Row(const Type& type, const void* value) {
    out.Open('[');
    for (const Field& field : type.fields)
      if (field.type().kind == Type::List)
        Elements(field.type(), field.In(value));
      else
        Value(field.type(), field.In(value));
    out.Close(']');
  }
  static bool IsNull(const Type& type, const void* value) {
    if (IsJson(type)) return static_cast<const Json*>(value)->IsNull();
    return type.kind == Type::Link || (type.kind == Type::Optional && !type.count(value));
  }
  static bool IsEmpty(const Type& type, const void* value) {
    if (IsNull(type, value)) return true;
    if (type.count) return type.count(value) == 0;
    if (type.kind == Type::Text) return static_cast<const std::string*>(value)->empty();
    if (type.kind > Type::Enum) return false;
    auto* bytes = static_cast<const char*>(value);
    return std::all_of(bytes, bytes + type.size, [](char c) { return c == 0; });
  }
  void Floats(const Type& type, const float* value) {
    out.Open('[');
    for (size_t i = 0; i < type.size / sizeof(float); i++) out.Value(value[i]);
    out.Close(']');
  }
  void List(const Type& type, const void* value) {
    out.Open('[');
    Elements(type, value);
    out.Close(']');
  }
  void Elements(const Type& type, const void* value) {
    for (size_t i = 0, count = type.count(value); i < count; i++)
      Value(type.element(), type.at(const_cast<void*>(value), i));
  }
  void Map(const Type& type, const void* value) {
    const Type& keyType = type.key();
    out.Open('{');
    EachEntry(type, value, [&](const void* key, const void* element) {
      out.Key(keyType.kind == Type::Text ? *static_cast<const std::string*>(key) : WriteText(keyType, key));
      Value(type.element(), element);
    });
    out.Close('}');
  }
  Output& out;
};
}  // namespace

Json ToJson(const Type& type, const void* value) {
  JsonTree tree;
  Describer(tree).Value(type, value);
  return std::move(tree.root);
}

std::string WriteJson(const Type& type, const void* value) {
  JsonWriter writer;
  Describer(writer).Value(type, value);
  return std::move(writer.text);
}

// ---- JSON to records ----------------------------------------------------------------------------------------------

namespace {
[[noreturn]] void Fail(const Json& json, const char* wanted) {
  throw std::invalid_argument(fmt::format("{} is not {}", json.Write().substr(0, 60), wanted));
}

struct FieldError : std::invalid_argument {  // "items: 3: level: ..."
  FieldError(const std::string& complaint, std::vector<std::string> path)
      : std::invalid_argument(complaint), path(std::move(path)) {}
  std::vector<std::string> path;  // of the member that does not fit, the innermost first
};

// Runs f and puts the member's name before its complaint.
template <class F>
void Within(std::string_view member, F&& f) {
  auto fail = [&](const std::exception& e, std::vector<std::string> path) {
    path.emplace_back(member);
    throw FieldError(fmt::format("{}: {}", member, e.what()), std::move(path));
  };
  try {
    f();
  } catch (const FieldError& e) {
    fail(e, e.path);
  } catch (const std::invalid_argument& e) {
    fail(e, {});
  }
}

double NumberOf(const Json& json) {
  if (auto* v = json.As<double>()) return *v;
  if (auto* v = json.As<int64_t>()) return static_cast<double>(*v);
  if (auto* v = json.As<std::string>()) return ReadText<double>(*v);
  Fail(json, "a number");
}

int64_t IntegerOf(const Json& json) {
  if (auto* v = json.As<int64_t>()) return *v;
  if (auto* v = json.As<std::string>()) return ReadText<int64_t>(*v);
  double v = std::nearbyint(NumberOf(json));
  if (!(std::fabs(v) < 9e18)) Fail(json, "an integer in range");
  return static_cast<int64_t>(v);
}

// By name or by number, as value and as key.
int EnumOf(const Type& type, const Json& json) {
  auto* name = json.As<std::string>();
  auto value = name ? EnumValue(type.items, *name) : std::nullopt;
  return value ? *value : static_cast<int>(IntegerOf(json));
}

void ReadScalar(const Type& type, void* value, const Json& json) {
  if (type.kind == Type::Enum)
    *static_cast<int*>(value) = EnumOf(type, json);
  else if (type.kind == Type::Float && type.size == sizeof(float))
    *static_cast<float*>(value) = static_cast<float>(NumberOf(json));
  else if (type.kind == Type::Float)
    *static_cast<double*>(value) = NumberOf(json);
  else if (type.kind == Type::Bool && json.As<bool>())
    *static_cast<bool*>(value) = *json.As<bool>();
  else if (type.kind == Type::Bool)
    *static_cast<bool*>(value) = IntegerOf(json) != 0;
  else
    StoreInteger(type, value, IntegerOf(json));
}

void RefuseUnknown(const Type& type, const Json& json) {
  for (const auto& [name, member] : json.Members()) {
    bool isKnown = false;
    EachField(type, [&](const Field& field) { isKnown |= name == field.saved.name; });
    if (!isKnown) throw std::invalid_argument(fmt::format("there is no member '{}'", name));
  }
}

void ReadKey(const Type& type, void* key, const std::string& text) {
  if (type.kind == Type::Text)
    *static_cast<std::string*>(key) = text;
  else if (type.kind == Type::Enum)
    *static_cast<int*>(key) = EnumOf(type, text);
  else
    ReadText(type, key, text);
}

void ReadFloats(const Type& type, float* value, const Json& json) {
  size_t count = type.size / sizeof(float);
  if (json.Items().size() != count) Fail(json, fmt::format("a list of {} numbers", count).c_str());
  for (size_t i = 0; i < count; i++) value[i] = static_cast<float>(NumberOf(json.Items()[i]));
}

// Null clears texts, containers and optionals; other values stay as they are.
void ReadNull(const Type& type, void* value) {
  if (type.kind == Type::Text) static_cast<std::string*>(value)->clear();
  if (type.clear) type.clear(value);
}

class Reader {
 public:
  explicit Reader(bool isStrict) : isStrict(isStrict) {}  // strict: unknown members are errors

  void Value(const Type& type, void* value, const Json& json) {
    if (IsJson(type)) {
      *static_cast<Json*>(value) = json;
      return;
    }
    if (json.IsNull()) return ReadNull(type, value);
    switch (type.kind) {
      case Type::Bool:
      case Type::Int:
      case Type::Unsigned:
      case Type::Float:
      case Type::Enum:
        return ReadScalar(type, value, json);
      case Type::Text:
        *static_cast<std::string*>(value) = json.As<std::string>() ? *json.As<std::string>() : json.Write();
        return;
      case Type::Floats:
        return ReadFloats(type, static_cast<float*>(value), json);
      case Type::List:
        return List(type, value, json);
      case Type::Map:
        return Map(type, value, json);
      case Type::Optional:
        return Optional(type, value, json);
      case Type::Record:
        return type.isRow ? Row(type, value, json) : Object(type, value, json);
      case Type::Custom:
        if (!json.As<std::string>() || !type.fromText(value, *json.As<std::string>()))
          Fail(json, "in the format of this field");
        return;
      case Type::Link:
        return;
    }
  }

 private:
  void Object(const Type& type, void* value, const Json& json) {
    if (!json.As<Json::Object>()) Fail(json, "an object");
    if (isStrict) RefuseUnknown(type, json);
    EachField(type, [&](const Field& field) {
      if (const Json* member = json.Members().Find(field.saved.name))
        Within(field.saved.name, [&] { Value(field.type(), field.In(value), *member); });
    });
  }

  void Map(const Type& type, void* value, const Json& json) {
    if (!json.As<Json::Object>()) Fail(json, "an object");
    type.clear(value);
    for (const auto& [name, member] : json.Members())
      Within(name, [&] {
        std::unique_ptr<void, void (*)(void*)> key(type.make(), type.discard);
        ReadKey(type.key(), key.get(), name);
        Value(type.element(), type.entry(value, key.get()), member);
      });
  }

  void List(const Type& type, void* value, const Json& json, size_t from = 0) {
    if (!json.As<Json::Array>()) Fail(json, "a list");
    type.clear(value);
    for (size_t i = from; i < json.Items().size(); i++)
      Within(std::to_string(i), [&] { Value(type.element(), type.at(value, i - from), json.Items()[i]); });
  }

  void Row(const Type& type, void* value, const Json& json) {
    if (json.Items().empty()) Fail(json, "a non-empty list");
    for (size_t i = 0; i < type.fields.size() && i < json.Items().size(); i++) {
      const Field& field = type.fields[i];
      if (field.type().kind == Type::List) return List(field.type(), field.In(value), json, i);
      Value(field.type(), field.In(value), json.Items()[i]);
    }
  }

  void Optional(const Type& type, void* value, const Json& json) {
    const bool wasEmpty = type.count(value) == 0;
    try {
      Value(type.element(), type.at(value, 0), json);
    } catch (const std::invalid_argument&) {
      if (wasEmpty) type.clear(value);  // at() has made a default value
      throw;
    }
  }

  const bool isStrict;
};
}  // namespace

void FromJson(const Type& type, void* value, const Json& json) { Reader(false).Value(type, value, json); }
void FromJsonStrictly(const Type& type, void* value, const Json& json) { Reader(true).Value(type, value, json); }

namespace {
Json Without(const Json& json, std::span<const std::string> path) {
  const std::string& name = path.back();
  const auto inner = path.first(path.size() - 1);
  if (json.As<Json::Object>()) {
    Json::Object members = json.Members();
    if (inner.empty())
      members.Erase(name);
    else
      members[name] = Without(members[name], inner);
    return members;
  }
  Json::Array items = json.Items();
  const auto place = items.begin() + std::stol(name);
  if (inner.empty())
    items.erase(place);
  else
    *place = Without(*place, inner);
  return items;
}
}  // namespace

// Reads again without each member that does not fit: there are few.
std::vector<std::string> FromJsonLeniently(const Type& type, void* value, const Json& json) {
  std::vector<std::string> complaints;
  Json rest = json;
  while (true) {
    try {
      FromJson(type, value, rest);
      return complaints;
    } catch (const FieldError& e) {
      complaints.emplace_back(e.what());
      rest = Without(rest, e.path);
    } catch (const std::invalid_argument& e) {
      complaints.emplace_back(e.what());
      return complaints;
    }
  }
}
