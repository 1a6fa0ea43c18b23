#pragma once
// Design tables with the few rows that a test needs. All others are empty, and the settings of the game are zero.
#include <vector>

#include "game/config/ConfigSystem.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Table.h"
#include "game/config/TableByteReader.h"
#include "tests/TestFolder.h"

class TestTables {
 public:
  TestTables() {
    ConfigSystem::Open(folder.path);
    Tables::TbGameConfig.AddRow();
    for (TableBase* table : TableBase::All()) table->UseAddedRows();
  }
  ~TestTables() { ConfigSystem::Release(); }

  template <class R>
  void Set(TableBase& table, const std::vector<R>& rows) {
    table.Unload();
    TableByteWriter writer;
    writer.Write(TypeOf<std::vector<R>>(), &rows);
    folder.Write(std::string(table.File()) + ".bytes", writer.bytes);
  }

 private:
  TestFolder folder;
};
