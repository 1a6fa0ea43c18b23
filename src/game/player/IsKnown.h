#pragma once
// For what the profile remembers of the design tables, which change after it was saved.
#include "base/Log.h"
#include "base/Record.h"

// Whether the table has the row; a line in the log when it does not.
template <class Table, class Key>
bool IsKnown(Table& table, const Key& key) {
  if (table.GetOrDefault(key)) return true;
  Log::Warning("The profile names {}, which {} does not have", WriteText(key), table.File());
  return false;
}
