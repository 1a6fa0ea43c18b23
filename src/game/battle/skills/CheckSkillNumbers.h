#pragma once
#include <string>
#include <vector>

// Finds fields in the `CustomData` of affixes that their skill does not read: a misspelt one would be ignored silently.
std::vector<std::string> CheckSkillNumbers();
