#pragma once
// Reads a player's save as a support engineer would, and tells what is wrong with it: one line for each fault, none for
// a sound profile. Changes nothing.
#include <string>
#include <vector>

std::vector<std::string> CheckProfile(const std::string& folder, const std::string& userId = "testUser");
