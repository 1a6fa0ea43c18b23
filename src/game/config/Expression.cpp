#include "game/config/Expression.h"

#include <fmt/format.h>

#include <cctype>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "base/DateTime.h"
#include "base/Json.h"
#include "base/Record.h"

namespace {
using Value = Expression::Value;

bool IsOfName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

[[noreturn]] void Fail(const std::string& reason) { throw std::invalid_argument(reason); }

double Number(const Value& value) {
  if (const double* number = std::get_if<double>(&value)) return *number;
  const std::string& text = std::get<std::string>(value);
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc{} || end != text.data() + text.size()) Fail("'" + text + "' is not a number");
  return number;
}

// Unix seconds of the beginning of a day in the game's fixed zone, UTC+8.
double SecondsOfDay(const std::string& day) {
  DateTime date;
  if (!DateTime::FromText(day, date)) Fail("'" + day + "' is not a date such as 2026-01-31");
  return static_cast<double>((date.ticks - DateTime::UnixStart) / TimeSpan::PerSecond - 8 * 3600);
}

struct BuiltIn {
  const char* name;
  size_t least, most;  // arguments
  Value (*run)(const std::vector<Value>&);
};
const BuiltIn BuiltIns[] = {
    {"round", 1, 2,  // to the nearest multiple of a step; halves go up
     [](const std::vector<Value>& a) -> Value {
       double step = a.size() > 1 ? Number(a[1]) : 1;
       return std::floor(Number(a[0]) / step + 0.5 + 1e-9) * step;
     }},
    {"ceil", 1, 1, [](const std::vector<Value>& a) -> Value { return std::ceil(Number(a[0]) - 1e-9); }},
    {"floor", 1, 1, [](const std::vector<Value>& a) -> Value { return std::floor(Number(a[0]) + 1e-9); }},
    {"min", 2, 2, [](const std::vector<Value>& a) -> Value { return std::min(Number(a[0]), Number(a[1])); }},
    {"max", 2, 2, [](const std::vector<Value>& a) -> Value { return std::max(Number(a[0]), Number(a[1])); }},
    {"date", 1, 1, [](const std::vector<Value>& a) -> Value { return SecondsOfDay(ToText(a[0])); }},
};

size_t ClosingBracket(std::string_view text) {  // text begins behind the opening one
  int depth = 1;
  bool quoted = false;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] == '"') quoted = !quoted;
    if (quoted) continue;
    depth += (text[i] == '(') - (text[i] == ')');
    if (!depth) return i;
  }
  Fail("a ) is missing");
}

class Parser {
 public:
  Parser(const Expression& scope, std::string_view text) : scope(scope), rest(text) {}
  Value All() {
    Value value = Comparison();
    Skip();
    if (!rest.empty()) Fail(fmt::format("unexpected '{}' after the expression", rest));
    return value;
  }

 private:
  void Skip() {
    while (!rest.empty() && rest.front() == ' ') rest.remove_prefix(1);
  }
  bool Take(std::string_view sign) {
    Skip();
    if (!rest.starts_with(sign)) return false;
    rest.remove_prefix(sign.size());
    return true;
  }

  Value Comparison() {
    Value left = Sum();
    for (auto [sign, holds] : {std::pair<const char*, bool (*)(const Value&, const Value&)>{
                                   "==", [](const Value& a, const Value& b) { return ToText(a) == ToText(b); }},
                               {"!=", [](const Value& a, const Value& b) { return ToText(a) != ToText(b); }},
                               {"<=", [](const Value& a, const Value& b) { return Number(a) <= Number(b); }},
                               {">=", [](const Value& a, const Value& b) { return Number(a) >= Number(b); }},
                               {"<", [](const Value& a, const Value& b) { return Number(a) < Number(b); }},
                               {">", [](const Value& a, const Value& b) { return Number(a) > Number(b); }}})
      if (Take(sign)) return holds(left, Sum()) ? 1.0 : 0.0;
    return left;
  }
  Value Sum() {
    Value left = Product();
    for (;;) {
      if (Take("+"))
        left = Number(left) + Number(Product());
      else if (Take("-"))
        left = Number(left) - Number(Product());
      else
        return left;
    }
  }
  Value Product() {
    Value left = Power();
    for (;;) {
      if (Take("*"))
        left = Number(left) * Number(Power());
      else if (Take("/"))
        left = Number(left) / Number(Power());
      else if (Take("%"))
        left = std::fmod(Number(left), Number(Power()));
      else
        return left;
    }
  }
  Value Power() {
    if (Take("-")) return -Number(Power());
    Value base = Atom();
    return Take("^") ? Value(std::pow(Number(base), Number(Power()))) : base;
  }

  Value Atom() {
    if (Take("(")) {
      Value value = Comparison();
      if (!Take(")")) Fail("a ) is missing");
      return value;
    }
    if (Take("\"")) {
      size_t end = rest.find('"');
      if (end == rest.npos) Fail("a closing quote is missing");
      std::string text = scope.Fill(rest.substr(0, end));
      rest.remove_prefix(end + 1);
      return text;
    }
    if (!rest.empty() && (std::isdigit(static_cast<unsigned char>(rest.front())) || rest.front() == '.')) {
      double number = 0;
      const char* end = std::from_chars(rest.data(), rest.data() + rest.size(), number, std::chars_format::fixed).ptr;
      rest.remove_prefix(static_cast<size_t>(end - rest.data()));
      return number;
    }
    return Named();
  }

  Value Named() {
    size_t length = 0;
    while (length < rest.size() && IsOfName(rest[length])) length++;
    std::string name(rest.substr(0, length));
    if (name.empty())
      Fail(rest.empty() ? "a value is missing at the end" : fmt::format("a value is missing before '{}'", rest));
    rest.remove_prefix(length);
    if (Take("(")) return Call(name);
    auto known = scope.names.find(name);
    if (known == scope.names.end()) Fail("there is no constant or variable '" + name + "'");
    return known->second;
  }

  // if(condition, a, b) and pick(2, a, b, c) evaluate only the choice they take.
  Value Choice(bool isIf) {
    size_t end = ClosingBracket(rest);
    std::string_view parts = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    double index = Number(scope.Evaluate(NextPart(parts, ',')));
    if (isIf) index = index != 0 ? 1 : 2;
    std::string_view choice;
    for (int i = 1; i <= std::max(index, 1.0); i++) {
      if (parts.empty() || index < 1) Fail(fmt::format("{} has no choice {}", isIf ? "if" : "pick", index));
      choice = NextPart(parts, ',');
    }
    return scope.Evaluate(choice);
  }

  // match(value, a, x, b, y, z) is x when the value equals a, y when it equals b, and z otherwise.
  Value Match() {
    const size_t end = ClosingBracket(rest);
    std::string_view parts = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    const std::string value = ToText(scope.Evaluate(NextPart(parts, ',')));
    for (;;) {
      const std::string_view next = NextPart(parts, ',');
      if (parts.empty()) return scope.Evaluate(next);
      const std::string_view result = NextPart(parts, ',');
      if (ToText(scope.Evaluate(next)) == value) return scope.Evaluate(result);
    }
  }

  // values(data, "speed, 100 * share") gives "2", "50" when data is "speed":2, "share":0.5.
  Value ValuesOf(const std::string& members, std::string_view formulas) const {
    Expression inside = scope;
    const Json record = Json::Parse("{" + members + "}");
    for (const auto& [name, value] : record.Members()) inside.names[name] = value.Write();
    std::string list;
    while (!formulas.empty())
      list += fmt::format("{}\"{}\"", list.empty() ? "" : ", ", ToText(inside.Evaluate(NextPart(formulas, ','))));
    return list;
  }

  // Up to the closing bracket, which it takes, too.
  std::vector<Value> ArgumentsOf(const std::string& name) {
    std::vector<Value> arguments;
    while (!Take(")")) {
      if (!arguments.empty() && !Take(",")) Fail("a , or ) is missing after an argument of " + name);
      arguments.push_back(Comparison());
    }
    return arguments;
  }

  Value CallDefined(const std::string& name, const Expression::Function& function,
                    const std::vector<Value>& arguments) const {
    const std::vector<std::string>& parameters = function.parameters;
    if (arguments.size() != parameters.size())
      Fail(fmt::format("{} takes {} arguments, not {}", name, parameters.size(), arguments.size()));
    Expression inside = scope;
    for (size_t i = 0; i < arguments.size(); i++) inside.names[parameters[i]] = arguments[i];
    try {
      return inside.Evaluate(function.body);
    } catch (const std::invalid_argument& e) {
      Fail(fmt::format("{}: {}", name, e.what()));
    }
  }

  Value Call(const std::string& name) {
    if (name == "if" || name == "pick") return Choice(name == "if");
    if (name == "match") return Match();
    const std::vector<Value> arguments = ArgumentsOf(name);
    if (auto defined = scope.functions.find(name); defined != scope.functions.end())
      return CallDefined(name, defined->second, arguments);
    if (name == "values" && arguments.size() == 2) return ValuesOf(ToText(arguments[0]), ToText(arguments[1]));
    for (const BuiltIn& f : BuiltIns)
      if (name == f.name && arguments.size() >= f.least && arguments.size() <= f.most) return f.run(arguments);
    Fail(fmt::format("there is no function {} with {} arguments", name, arguments.size()));
  }

  const Expression& scope;
  std::string_view rest;
};

}  // namespace

std::string ToText(const Expression::Value& value) {
  if (const std::string* text = std::get_if<std::string>(&value)) return *text;
  double number = std::get<double>(value);
  // A float of the tables holds seven digits; large whole numbers (ids, seconds) keep all of theirs.
  return number == std::floor(number) && std::fabs(number) < 1e15 ? fmt::format("{:.0f}", number)
                                                                  : fmt::format("{:.7g}", number);
}

Expression::Value Expression::Evaluate(std::string_view text) const { return Parser(*this, text).All(); }

std::string Expression::Fill(std::string_view text) const {
  std::string out;
  for (size_t sign; (sign = text.find('$')) != text.npos;) {
    out += text.substr(0, sign);
    text.remove_prefix(sign + 1);
    size_t length = 0;
    if (text.starts_with('(')) {
      length = ClosingBracket(text.substr(1)) + 2;
      out += ToText(Evaluate(text.substr(1, length - 2)));
    } else {
      while (length < text.size() && IsOfName(text[length])) length++;
      out += ToText(Evaluate(text.substr(0, length)));
    }
    text.remove_prefix(length);
  }
  return out += text;
}
