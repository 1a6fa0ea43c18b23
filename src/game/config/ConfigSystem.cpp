#include "game/config/ConfigSystem.h"

#include "base/File.h"
#include "game/config/Table.h"

namespace {
std::string tableFolder;
std::map<std::string, std::string> replaced;  // paths by file name
}  // namespace

void ConfigSystem::Open(std::string folder) {
  tableFolder = std::move(folder);
  replaced.clear();
  Release();
}
std::string ConfigSystem::TableBytes(const char* file) {
  auto found = replaced.find(file);
  return File::Read(found == replaced.end() ? tableFolder + "/" + file + ".bytes" : found->second);
}
void ConfigSystem::Replace(std::map<std::string, std::string> files) {
  if (files == replaced) return;
  replaced = std::move(files);
  Release();
}
void ConfigSystem::Release() {
  for (TableBase* table : TableBase::All()) table->Unload();
}
