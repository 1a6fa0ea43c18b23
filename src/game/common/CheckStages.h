#pragma once
#include <functional>
#include <string>

// Checks that each stage has all its rows, a way to it on the island, and the places in its scene that its waves and
// buildings use.
void CheckStages(const std::function<void(const std::string&)>& fail);
