#pragma once
// The texts for players as a design table: Tables::TbLocalization.GetOrDefault(key)->GetText(). To show a text,
// Localization::GetString is enough.
#include "framework/Localization.h"
#include "game/config/Table.h"

namespace Config {
using Localization = ::Localization::Row;
}

// Its rows are those of content/texts, so it has no file of its own.
class LocalizationTable : public MapTable<&Config::Localization::Key> {
 public:
  using MapTable::MapTable;

 private:
  void ReadFile() override;
};

namespace Tables {
extern LocalizationTable TbLocalization;
}
