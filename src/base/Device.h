#pragma once
// The machine that the game runs on.
#include <string>

struct Device {
  std::string processor;  // as the system names it
  std::string system;     // "Debian GNU/Linux 12 (bookworm)"
  int processorCount = 1;
  int memory = 0;  // megabytes

  static const Device& This();
  static bool HasNetwork();  // now; says nothing about what can be reached
};
