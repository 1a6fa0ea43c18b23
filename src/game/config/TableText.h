#pragma once
// The design tables as people write them, in content/tables/*.table. docs/tables.md tells the notation; in short, a row
// is a line of fields, and rules make many rows from one:
//
//   let price(L) = ceil(9 * 1.15^(L-1))
//   with AttributeType=atk
//     each L = 1..40
//       Id=$L Value=$(1.08^(L-1) - 1) Price=$(price(L))
#include <map>
#include <string>
#include <vector>

#include "base/ContentLines.h"
#include "game/config/Expression.h"

class TableBase;

class TableText {
 public:
  // Reads all files of the folder into the tables; those without a file stay empty. Then looks for doubled keys and for
  // keys that name no row. Returns the mistakes, each as "file:line: what is wrong".
  static std::vector<std::string> ReadAll(const std::string& folder);
  // TbCardDataBase.towers.table is a part of TbCardDataBase. Null when there is no such table.
  static TableBase* TableOfFile(const std::string& name);

 private:
  struct Place {  // where a row was written
    TableBase* table;
    size_t row;
    std::string line;
  };
  void ReadFile(const std::string& path, const std::string& name);
  void ReadBlock(size_t& next, size_t indent, const Expression& outer, const std::string& shared, std::string* row);
  void ReadBelow(size_t& next, size_t indent, const Expression& scope, const std::string& shared, std::string* row);
  void ReadLine(size_t& next, Expression& scope, const std::string& shared, std::string* row);
  void Define(std::string_view text, Expression& scope);
  void Repeat(std::string_view text, size_t& next, size_t indent, const Expression& scope, const std::string& shared,
              std::string* row);
  void AddRow(const std::string& fields);
  void SetFields(void* row, std::string_view fields);
  std::string Here() const;
  std::string PlaceOfDouble(TableBase& of) const;
  void FindMissingRows();
  void Report(std::string mistake);

  std::vector<ContentLine> lines;
  std::string file;
  int lineNumber = 0;
  TableBase* table = nullptr;
  Expression constants;                                         // of all tables
  std::map<std::string, std::string, std::less<>> sharedLists;  // "$Towers": where that list of the constants stands
  std::string usedList;                                         // the one whose entries make the current rows
  std::vector<Place> places;
  std::vector<std::string> mistakes;
};
