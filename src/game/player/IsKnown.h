#pragma once
// Checks table keys in a saved profile: the design tables may have changed since.
#include "base/Log.h"
#include "base/Record.h"

// Whether the table has the row; logs a warning when it does not.
template <class Table, class Key>
bool IsKnown(Table& table, const Key& key) {
  if (table.GetOrDefault(key)) return true;
  Log::Warning("The profile contains {}, which is not in the table {}", WriteText(key), table.File());
  return false;
}
