#pragma once
// A temporary folder for one test, unique among parallel test runs and deleted at the end.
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
