#pragma once
#include <string>

// The sign on the island: where to go next in the chosen difficulty, and below it something to look forward to. One of
// them may be missing.
std::string IslandHint();
