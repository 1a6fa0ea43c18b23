#pragma once
// Sets the files of the tables, and unloads the tables.
#include <functional>
#include <map>
#include <string>

class ConfigSystem {
 public:
  // The folder of the compiled table files; empties all tables.
  static void Open(std::string folder);
  static std::string TableBytes(const char* file);  // throws when there is no such file
  // Gives the bytes of a table by the name of its file, in place of the files.
  static void SetDefaultLoader(std::function<std::string(const std::string&)> loader);
  // From now on reads these tables from files that were downloaded after the game itself: paths by file name.
  static void Replace(std::map<std::string, std::string> files);
  static void Release();  // the next use of a table reads it again
};
