#pragma once
#include "framework/DebugConsole.h"

// Developer mode until the test ends.
struct Developer {
  Developer() { DebugConsole::isAllowed = true; }
  ~Developer() { DebugConsole::isAllowed = false; }
};
