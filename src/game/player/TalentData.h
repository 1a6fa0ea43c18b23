#pragma once
// Talents, bought cell by cell on grids of five by five. A talent's id is grid * 100 + cell, with cells from 1 to 25.
#include <deque>

#include "game/save/GameDataBase.h"

namespace Config {
struct TalentBaseInfo;
}

class TalentData : public GameDataBase {
 public:
  OrderedMap<int, std::deque<bool>> talentDict;  // by grid: 25 flags, bought or not
  OrderedMap<int, int> talentGridStepDict;       // by grid: how many were bought
  std::vector<int> boughtTalentList;             // in the order bought
  OrderedSet<int> completeGridIdList;            // grids with enough talents; a reset leaves them complete

  void InitTalentGrid(int talentGridId);
  bool IsTalentBought(int talentId) const;
  bool IsTalentUnlock(int talentId);  // beside a bought one; the start of a grid needs none: check IsStart
  static bool GetAdjacentStates(const std::deque<bool>& grid, int index);
  bool IsForSale(const Config::TalentBaseInfo& talent);  // whether it can be bought now, at any price
  const Config::TalentBaseInfo* GetCheapest();           // of those for sale; null for none

  bool PayAndBuy(int talentId);  // false, and nothing changes, when it is not for sale or too expensive
  // Gives it without a price. Throws KeyNotFound, and changes nothing, when TbTalentGridInfo lacks the grid.
  void BuyTalent(int talentId);
  void ResetTalentGrid(int talentGridId);  // gives back what its talents cost

  int GetUnlockCountByGrid(int gridId) const { return talentGridStepDict.Get(gridId); }
  bool IsCompleteGrid(int gridId) const;

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

TalentData& Talents();  // of the current profile
