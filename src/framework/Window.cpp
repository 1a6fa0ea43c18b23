#include "framework/Window.h"

#include "base/ClassName.h"
#include "base/Log.h"

template struct ClassOf<Window>;

std::string WindowArguments::TypeName(size_t i) const { return Has(i) ? ClassName(values[i].type()) : "null"; }

void Window::LogWrongArgument(size_t i) const {
  Log::Error("{}: argument {} is of the wrong type, {}", ClassName(), i, arguments.TypeName(i));
}
