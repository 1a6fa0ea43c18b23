#pragma once
#include <string>
#include <vector>

// Whether the `CustomData` of each affix holds what the skill that it names reads: what is misspelt there would do
// nothing, without a word.
std::vector<std::string> CheckSkillNumbers();
