#pragma once
// The keys that are held down, by their system names: "A", "Left". Keys typed into a text field are not included. The
// owner of the window calls Press and Release.
#include <string_view>

namespace Keyboard {
inline bool isInUse = false;  // the player holds a mouse or keys, not a phone: then buttons show their keys

void Press(std::string_view key);  // also taps the button with that `key`
void Release(std::string_view key);
bool IsDown(std::string_view key);
void Reset();
}  // namespace Keyboard
