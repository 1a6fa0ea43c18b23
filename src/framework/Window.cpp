#include "framework/Window.h"

#include "base/ClassName.h"

template struct ClassOf<Window>;

std::string WindowArguments::TypeName(size_t i) const {
  return i < values.size() && values[i].has_value() ? ClassName(values[i].type()) : "null";
}
