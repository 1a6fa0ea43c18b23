#pragma once
// Where the tables get their files from, and how they are let go.
#include <string>

class ConfigSystem {
 public:
  // The folder of the compiled table files; empties all tables.
  static void Open(std::string folder);
  static std::string TableBytes(const char* file);  // throws when there is no such file
  // From now on that table is read from another file, which came later than the game itself.
  static void Replace(const std::string& file, std::string path);
  static void Release();  // the next use of a table reads it again
};
