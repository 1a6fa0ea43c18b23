#pragma once
#include <functional>
#include <string>

class TableBase;

// Checks each value of a table by itself: the texts, pictures, sounds, objects and rows that it names exist, amounts
// are not negative, rewards and prices are complete, and nothing is sold for nothing.
void CheckValues(TableBase& table, const std::function<void(const std::string&)>& fail);

bool IsStage(const std::string& json);  // whether it names a stage of the main quest, as tables write them
