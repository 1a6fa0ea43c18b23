#include "base/ClassName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string ClassName(const std::type_info& type) {
  if (type == typeid(std::string)) return "std::string";  // else its name in the library, with all parameters
  int status = 0;
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  return name ? name.get() : type.name();
}
