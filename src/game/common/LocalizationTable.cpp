#include "game/common/LocalizationTable.h"

LocalizationTable Tables::TbLocalization{"l10n_tblocalization"};

void LocalizationTable::ReadFile() {
  dataList = Localization::Rows();
  UseAddedRows();
}
