#pragma once
#include "framework/Windows.h"

// Opens a window that may still be to be written. That is passed over in silence: the player can do nothing about it,
// and neither can the log.
template <class... A>
void OpenScreen(const char* window, A&&... arguments) {
  if (WindowClass::Find(window)) Windows::Show(window, std::forward<A>(arguments)...);
}
