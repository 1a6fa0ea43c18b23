#pragma once
#include "framework/Windows.h"

// The large window behind a button of the main screen. One that is still to be written is passed over in silence: the
// player can do nothing about it, and neither can the log.
inline void OpenScreen(const char* window) {
  if (WindowClass::Find(window)) Windows::Show(window);
}
