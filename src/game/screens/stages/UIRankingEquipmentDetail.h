#pragma once
#include "framework/Windows.h"

// Open the equipment of a ranked player, by the id of the leaderboard record; season 0 is the running one.
inline void ShowEndlessRankingDetail(int64_t recordId, int seasonId) {
  Windows::Show("UIRankingEquipmentDetail", recordId, seasonId, true);
}
inline void ShowTowerRankingDetail(int64_t recordId, int seasonId) {
  Windows::Show("UIRankingEquipmentDetail", recordId, seasonId, false);
}
