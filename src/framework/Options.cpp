#include "framework/Options.h"

#include <cctype>
#include <random>
#include <stdexcept>

namespace {
std::string FieldName(const std::string& option) {  // --check-content -> checkContent
  std::string name;
  for (size_t i = 2; i < option.size(); i++) {
    if (option[i] != '-')
      name += option[i];
    else if (++i < option.size())
      name += static_cast<char>(std::toupper(static_cast<unsigned char>(option[i])));
  }
  return name;
}
}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); i++) {
    const std::string& option = arguments[i];
    const Field* field = option.starts_with("--") ? FindField(TypeOf<Options>(), FieldName(option)) : nullptr;
    if (!field) throw std::invalid_argument("There is no option " + option + "; ./play --help lists them");
    if (field->type().kind == Type::Bool) {
      *static_cast<bool*>(field->In(&options)) = true;
    } else if (++i == arguments.size()) {
      throw std::invalid_argument(option + " needs a value");
    } else if (field->type().kind == Type::Text) {
      *static_cast<std::string*>(field->In(&options)) = arguments[i];
    } else {
      try {
        ReadText(field->type(), field->In(&options), arguments[i]);
      } catch (const std::invalid_argument& e) {
        throw std::invalid_argument(option + ": " + e.what());
      }
    }
  }
  if (options.width < 1 || options.height < 1) throw std::invalid_argument("--width and --height must be at least 1");
  return options;
}

uint64_t Options::RunSeed() const {
  if (seed || !script.empty() || !bench.empty()) return seed.value_or(0);
  std::random_device device;
  return uint64_t{device()} << 32 | device();
}
