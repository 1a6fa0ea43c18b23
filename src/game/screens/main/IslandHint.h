#pragma once
#include <string>

// The sign on the island: where to go next in the chosen difficulty, or empty.
std::string IslandHint();
