#include "ui/Keyboard.h"

#include <set>
#include <string>

namespace {
std::set<std::string, std::less<>> held;
}

void Keyboard::Press(std::string_view key) { held.emplace(key); }
void Keyboard::Release(std::string_view key) {
  if (auto found = held.find(key); found != held.end()) held.erase(found);
}
bool Keyboard::IsDown(std::string_view key) { return held.contains(key); }
void Keyboard::Reset() { held.clear(); }
