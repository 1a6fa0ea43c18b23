// Compiles the design tables in content/tables into the files that the game reads. Part of the build:
//   compile_tables SOURCE_FOLDER TARGET_FOLDER
#include <cstdio>
#include <exception>

#include "base/File.h"
#include "game/config/Table.h"
#include "game/config/TableByteReader.h"
#include "game/config/TableText.h"

int main(int count, char** arguments) try {
  if (count != 3) {
    std::fprintf(stderr, "usage: compile_tables SOURCE_FOLDER TARGET_FOLDER\n");
    return 2;
  }
  std::vector<std::string> mistakes = TableText::ReadAll(arguments[1]);
  for (const std::string& mistake : mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
  if (!mistakes.empty()) return 1;
  for (TableBase* table : TableBase::All()) {
    TableByteWriter writer;
    writer.WriteInt(static_cast<int>(table->Count()));
    for (size_t i = 0; i < table->Count(); i++) writer.Write(table->RecordType(), table->Row(i));
    File::Write(std::string(arguments[2]) + "/" + table->File() + ".bytes", writer.bytes);
  }
  return 0;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 2;
}
