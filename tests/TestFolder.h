#pragma once
// A folder of its own for one test, also when other test runs work beside it; gone afterwards.
#include <stdlib.h>

#include <filesystem>
#include <string>

#include "base/File.h"

class TestFolder {
 public:
  TestFolder() : path(std::filesystem::temp_directory_path() / "duskward-XXXXXX") { mkdtemp(path.data()); }
  ~TestFolder() { std::filesystem::remove_all(path); }
  TestFolder(const TestFolder&) = delete;
  void Write(const std::string& name, std::string_view text) const { File::Write(path + "/" + name, text); }
  std::string path;
};
