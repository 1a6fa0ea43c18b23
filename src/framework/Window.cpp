#include "framework/Window.h"

#include "base/ClassName.h"
#include "base/Log.h"

template struct ClassOf<Window>;

std::string WindowArguments::TypeName(size_t i) const { return Has(i) ? ClassName(values[i].type()) : "null"; }

void Window::LogWrongArgument(size_t i) const {
  Log::Error("{}: argument {} is of the wrong type, {}", ClassName(), i, arguments.TypeName(i));
}
void Window::RefuseArgument(size_t i, const std::type_info& expected) const {
  throw std::invalid_argument(
      fmt::format("expected {} as argument {} but got {}", ::ClassName(expected), i, arguments.TypeName(i)));
}
