#pragma once
#include "framework/Windows.h"

// Open the equipment of a ranked player. The server finds a record of any season by its id alone: season 0 will do.
inline void ShowEndlessRankingDetail(int64_t recordId, int seasonId) {
  Windows::Show("UIRankingEquipmentDetail", recordId, seasonId, true);
}
inline void ShowTowerRankingDetail(int64_t recordId, int seasonId) {
  Windows::Show("UIRankingEquipmentDetail", recordId, seasonId, false);
}
