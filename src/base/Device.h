#pragma once
// The machine that the game runs on.
#include <string>

struct Device {
  std::string processor;  // as the system names it
  int processorCount = 1;
  int memory = 0;  // megabytes

  static const Device& This();
};
