#pragma once
// Classes that content or other code creates by name: components, windows, widgets, skills. A class registers itself
// with one line in its own .cpp file, so that there is no central list to edit:
//
//   REGISTER(Component, MainMapGate);
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

#include "base/Record.h"

template <class Base>
struct ClassOf {
  std::string name;  // "" until the class is registered
  Base* (*make)() = nullptr;
  const Type* type = nullptr;  // its fields; null for a class without RECORD
  typename Base::ClassTraits traits;

  // The description of T, whether registered or not. One object for each class.
  template <class T>
  static ClassOf& Get() {
    static ClassOf description = [] {
      ClassOf c;
      c.make = []() -> Base* { return new T; };
      if constexpr (requires { T::RecordFields(); }) c.type = &TypeOf<T>();
      c.traits = Base::ClassTraits::template Of<T>();
      return c;
    }();
    return description;
  }
  static ClassOf* Find(std::string_view name);
  static std::map<std::string, ClassOf*, std::less<>>& All();
  template <class T>
  static bool Register(const char* name) {
    ClassOf& c = Get<T>();
    return Join(c, name);
  }

 private:
  static bool Join(ClassOf& c, const char* name);
};

// Outside the class, so that `extern template struct` can compile them once for a base that many files use.
template <class Base>
ClassOf<Base>* ClassOf<Base>::Find(std::string_view name) {
  auto found = All().find(name);
  return found == All().end() ? nullptr : found->second;
}
template <class Base>
std::map<std::string, ClassOf<Base>*, std::less<>>& ClassOf<Base>::All() {
  static std::map<std::string, ClassOf*, std::less<>> all;
  return all;
}
template <class Base>
bool ClassOf<Base>::Join(ClassOf& c, const char* name) {
  c.name = name;
  if (All().emplace(name, &c).first->second != &c) throw std::logic_error("two classes are registered as " + c.name);
  return true;
}

#define REGISTER(Base, T) [[maybe_unused]] static const bool isRegistered##T = ClassOf<Base>::Register<T>(#T)
