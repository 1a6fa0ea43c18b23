#pragma once
// Where the tables get their files from, and how they are let go.
#include <map>
#include <string>

class ConfigSystem {
 public:
  // The folder of the compiled table files; empties all tables.
  static void Open(std::string folder);
  static std::string TableBytes(const char* file);  // throws when there is no such file
  // From now on these tables are read from other files, which came later than the game itself: paths by file name.
  static void Replace(std::map<std::string, std::string> files);
  static void Release();  // the next use of a table reads it again
};
