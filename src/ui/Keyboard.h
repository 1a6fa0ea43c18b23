#pragma once
// The keys of a computer that are held down, by the names that the system gives them: "A", "Left". What somebody types
// into a field is not among them. Whoever owns the window calls Press and Release.
#include <string_view>

namespace Keyboard {
void Press(std::string_view key);
void Release(std::string_view key);
bool IsDown(std::string_view key);
void Reset();
}  // namespace Keyboard
