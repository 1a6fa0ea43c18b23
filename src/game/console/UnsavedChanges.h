#pragma once
#include <set>
#include <string>

// The fields of the profile that have changed without SaveData, such as "bag/equipDataList/lv": they would be lost at
// the next start.
std::set<std::string> UnsavedChanges();
