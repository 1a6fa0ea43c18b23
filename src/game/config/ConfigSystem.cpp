#include "game/config/ConfigSystem.h"

#include "base/File.h"
#include "game/config/Table.h"

namespace {
std::string tableFolder;
std::map<std::string, std::string> replaced;  // paths by file name

std::string ReadFile(const std::string& file) {
  auto found = replaced.find(file);
  return File::Read(found == replaced.end() ? tableFolder + "/" + file + ".bytes" : found->second);
}
std::function<std::string(const std::string&)> defaultLoader = ReadFile;
}  // namespace

void ConfigSystem::Open(std::string folder) {
  tableFolder = std::move(folder);
  replaced.clear();
  defaultLoader = ReadFile;
  Release();
}
std::string ConfigSystem::TableBytes(const char* file) { return defaultLoader(file); }
void ConfigSystem::SetDefaultLoader(std::function<std::string(const std::string&)> loader) {
  defaultLoader = std::move(loader);
}
void ConfigSystem::Replace(std::map<std::string, std::string> files) {
  if (files == replaced) return;
  replaced = std::move(files);
  Release();
}
void ConfigSystem::Release() {
  for (TableBase* table : TableBase::All()) table->Unload();
}
