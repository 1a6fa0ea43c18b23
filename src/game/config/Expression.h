#pragma once
// Evaluates the formulas of the design data: $(ceil(9 * 1.15^(L-1))). Numbers, texts in quotes, names, + - * / % ^,
// comparisons, and functions: the built-in ones of Expression.cpp and those that a table defines for itself.
#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class Expression {
 public:
  using Value = std::variant<double, std::string>;
  struct Function {
    std::vector<std::string> parameters;
    std::string body;
  };
  std::map<std::string, Value, std::less<>> names;
  std::map<std::string, Function, std::less<>> functions;

  Value Evaluate(std::string_view text) const;  // throws std::invalid_argument
  // The text with $name and $(expression) replaced by their values.
  std::string Fill(std::string_view text) const;
};

std::string ToText(const Expression::Value& value);
