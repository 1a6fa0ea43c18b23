#pragma once
#include "framework/DebugConsole.h"

// As in a game that was started for developers, until the test ends.
struct Developer {
  Developer() { DebugConsole::isAllowed = true; }
  ~Developer() { DebugConsole::isAllowed = false; }
};
