#include "game/player/TalentData.h"

#include <fmt/format.h>

#include "base/Contains.h"
#include "game/common/GameEvents.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"

namespace {
constexpr int Side = 5, CellCount = Side * Side;
int GridOf(int talentId) { return talentId / 100; }
int IndexOf(int talentId) { return talentId % 100 - 1; }
}  // namespace

void TalentData::InitTalentGrid(int talentGridId) { talentDict[talentGridId].resize(CellCount); }

// Also when an update has lowered the number of steps.
bool TalentData::IsCompleteGrid(int gridId) const {
  const Config::TalentGridInfo* grid = Tables::TbTalentGridInfo.GetOrDefault(gridId);
  return completeGridIdList.Contains(gridId) || (grid && GetUnlockCountByGrid(gridId) >= grid->Step);
}
bool TalentData::IsTalentBought(int talentId) const { return Contains(boughtTalentList, talentId); }
bool TalentData::IsTalentUnlock(int talentId) {
  InitTalentGrid(GridOf(talentId));
  return GetAdjacentStates(talentDict[GridOf(talentId)], IndexOf(talentId));
}
bool TalentData::GetAdjacentStates(const std::deque<bool>& grid, int index) {
  int row = index / Side, column = index % Side;
  return (row > 0 && grid[index - Side]) || (row < Side - 1 && grid[index + Side]) || (column > 0 && grid[index - 1]) ||
         (column < Side - 1 && grid[index + 1]);
}

bool TalentData::IsForSale(const Config::TalentBaseInfo& talent) {
  const int grid = GridOf(talent.Id);
  return talent.TalentType != TalentType::Block && Unlocks().IsUseUnlock(fmt::format("talentGrid_{}", grid)) &&
         GetUnlockCountByGrid(grid) < Tables::TbTalentGridInfo.Get(grid).Step && !IsTalentBought(talent.Id) &&
         (talent.IsStart || IsTalentUnlock(talent.Id));
}
const Config::TalentBaseInfo* TalentData::GetCheapest() {
  const Config::TalentBaseInfo* cheapest = nullptr;
  for (const Config::TalentBaseInfo& talent : Tables::TbTalentBaseInfo.DataList())
    if (IsForSale(talent) && (!cheapest || talent.Price < cheapest->Price)) cheapest = &talent;
  return cheapest;
}

bool TalentData::PayAndBuy(int talentId) {
  const Config::TalentBaseInfo& talent = Tables::TbTalentBaseInfo.Get(talentId);
  if (!IsForSale(talent) || !Resources().Pay(ResType::Gene, talent.Price)) return false;
  BuyTalent(talentId);
  return true;
}

void TalentData::BuyTalent(int talentId) {
  int gridId = GridOf(talentId);
  const Config::TalentGridInfo& grid = Tables::TbTalentGridInfo.Get(gridId);
  InitTalentGrid(gridId);
  talentDict[gridId].at(IndexOf(talentId)) = true;
  boughtTalentList.push_back(talentId);
  if (++talentGridStepDict[gridId] >= grid.Step) {
    completeGridIdList.Add(gridId);
    Unlocks().CheckUnlockByTalent();
  }
  Progress().SetMaxData(TaskConditionType::TalentCount, static_cast<int>(boughtTalentList.size()));
  OnTalentChange.Send();
  SaveData();
}

void TalentData::ResetTalentGrid(int talentGridId) {
  InitTalentGrid(talentGridId);
  std::deque<bool>& grid = talentDict[talentGridId];
  int refund = 0;
  for (int i = 0; i < CellCount; i++) {
    if (!std::exchange(grid[i], false)) continue;
    int talentId = talentGridId * 100 + i + 1;
    if (const auto* talent = Tables::TbTalentBaseInfo.GetOrDefault(talentId))
      refund += talent->Price;
    else
      Log::Error("There is no talent {}: its price cannot be refunded", talentId);
  }
  std::erase_if(boughtTalentList, [&](int talentId) { return GridOf(talentId) == talentGridId; });
  talentGridStepDict.Erase(talentGridId);
  Resources().AddRes(ResType::Gene, refund);
  OnTalentChange.Send();
  SaveData();
}
