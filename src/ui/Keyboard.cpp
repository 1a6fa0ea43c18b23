#include "ui/Keyboard.h"

#include <set>
#include <string>

#include "ui/Pointer.h"

namespace {
std::set<std::string, std::less<>> held;
}

void Keyboard::Press(std::string_view key) {
  if (key.size() == 1) isInUse = true;                      // phones have keys too, such as "Volume Up"
  if (held.emplace(key).second) Pointer::TapButtonOf(key);  // not when it repeats
}
void Keyboard::Release(std::string_view key) {
  if (auto found = held.find(key); found != held.end()) held.erase(found);
}
bool Keyboard::IsDown(std::string_view key) { return held.contains(key); }
void Keyboard::Reset() {
  held.clear();
  isInUse = false;
}
