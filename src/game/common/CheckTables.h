#pragma once
#include <string>
#include <vector>

// Checks what the table compiler cannot: texts, pictures, sounds and objects that rows name, and the rules between
// tables that the game relies on. Each mistake names table, row and field.
std::vector<std::string> CheckTables();
