#include "base/Json.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <ostream>
#include <stdexcept>

#include "base/JsonTree.h"
#include "base/JsonWriter.h"

namespace {
// Builds the value while the text is being read, so that no second tree exists.
class Parser : public nlohmann::json_sax<nlohmann::json> {
 public:
  JsonTree tree;

  bool null() override { return Put({}); }
  bool boolean(bool v) override { return Put(v); }
  bool number_integer(int64_t v) override { return Put(v); }
  bool number_unsigned(uint64_t v) override { return v > INT64_MAX ? Put(static_cast<double>(v)) : Put(v); }
  bool number_float(double v, const std::string&) override { return Put(v); }
  bool string(std::string& v) override { return Put(std::move(v)); }
  bool binary(nlohmann::json::binary_t&) override { return false; }
  bool key(std::string& name) override {
    tree.Key(name);
    return true;
  }
  bool start_object(size_t) override { return Open('{'); }
  bool start_array(size_t) override { return Open('['); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& e) override {
    throw std::invalid_argument(e.what());
  }

 private:
  bool Put(Json v) {
    tree.Value(std::move(v));
    return true;
  }
  bool Open(char bracket) {
    if (tree.Depth() == Json::DeepestLevel) throw std::invalid_argument("JSON is nested too deeply");
    tree.Open(bracket);
    return true;
  }
  bool Close() {
    tree.Close(' ');
    return true;
  }
};

// The shortest number that reads back as the same float, as a double.
double Shortest(float v) {
  char text[32];
  double out = v;
  std::from_chars(text, std::to_chars(text, text + sizeof text, v).ptr, out);
  return out;
}
}  // namespace

Json::Json() = default;
Json::Json(double v) : value(v) {}
Json::Json(float v) : value(Shortest(v)) {}
Json::Json(std::string v) : value(std::move(v)) {}
Json::Json(Array v) : value(std::move(v)) {}
Json::Json(Object v) : value(std::move(v)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json::~Json() = default;
Json& Json::operator=(Json o) noexcept {
  value.swap(o.value);
  return *this;
}
bool Json::operator==(const Json& o) const { return value == o.value; }

Json Json::Parse(std::string_view text) {
  if (text.size() > LongestText) throw std::invalid_argument("JSON text is too long");
  Parser parser;
  nlohmann::json::sax_parse(text, &parser);
  return std::move(parser.tree.root);
}

std::string Json::Write(Layout layout) const {
  JsonWriter writer(layout == Pretty);
  writer.Value(*this);
  return std::move(writer.text);
}

bool Json::IsEmpty() const {
  return IsNull() || ((As<Array>() || As<Object>()) && Items().empty() && Members().empty());
}
const Json::Array& Json::Items() const {
  static const Array none;
  const Array* items = As<Array>();
  return items ? *items : none;
}
const Json::Object& Json::Members() const {
  static const Object none;
  const Object* members = As<Object>();
  return members ? *members : none;
}

const Json& Json::operator[](std::string_view member) const {
  static const Json none;
  const Json* found = Members().Find(member);
  return found ? *found : none;
}
Json& Json::operator[](std::string_view member) {
  if (!As<Object>()) value = Object{};
  return std::get<Object>(value)[member];
}
bool Json::Erase(std::string_view member) { return As<Object>() && std::get<Object>(value).Erase(member); }

Type RecordDetail::Make<Json>::Get() {
  Type t{Type::Custom, sizeof(Json)};
  t.fromText = [](void* p, std::string_view text) {
    *static_cast<Json*>(p) = Json::Parse(text);
    return true;
  };
  t.toText = [](const void* p) { return static_cast<const Json*>(p)->Write(); };
  return t;
}

void PrintTo(const Json& json, std::ostream* out) { *out << json.Write(Json::Pretty); }
