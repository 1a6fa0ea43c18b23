// What levels and break-throughs of equipment cost, and what a reset gives back.
#include "base/Json.h"
#include "game/common/CloudBackend.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"

bool BaseEquipData::CanBreakThrough() const { return CanBreakThrough(lv, breakLv) && breakLv < GetMaxLevel() / 10 - 1; }
bool BaseEquipData::CanBreakThrough(int targetLv, int targetBreakLv) const {
  return targetLv % 10 == 0 && targetBreakLv < std::min(GetMaxLevel(), targetLv) / 10;
}
void BaseEquipData::EquipLevelUp(bool save) {
  lv++;
  if (save) Bag().SaveData();
}
void BaseEquipData::EquipBreakThrough(bool save) {
  isLocked = true;
  breakLv++;
  LogBreakThrough(breakLv);
  if (save) Bag().SaveData();
}
void BaseEquipData::LogBreakThrough(int newBreakLv) const {
  LogEvent("EquipBR",
           {{"equipId", refItemId}, {"equipType", GetItemBaseTypeInfo().ItemShowType}, {"breakLv", newBreakLv}});
}

// ---- Prices, in 32-bit numbers and rounded up once

const Config::EquipLevelUpConfig& BaseEquipData::LevelUpRow() const {
  return Tables::TbEquipLevelUpConfig.Get(GetItemBaseTypeInfo().EquipType);
}
float BaseEquipData::LevelUpCost(int fromLv) const {
  const Config::EquipLevelUpConfig& row = LevelUpRow();
  const Config::ItemBaseInfo& item = GetItemBaseInfo();
  float base = static_cast<float>(row.BaseLevelUpPrice);
  float quality =
      row.LevelUpTireParam * static_cast<float>(item.Tire) + row.LevelUpRankParam * static_cast<float>(item.Rank);
  return quality * base * ((row.LevelUpLevelParam + 1) * static_cast<float>(fromLv)) + base;
}
ResPrice BaseEquipData::GetLevelUpPrice(int fromLv) const {
  if (fromLv >= GetMaxLevel()) return {};
  return {LevelUpRow().LevelUpResType, CeilToInt(LevelUpCost(fromLv))};
}

template <class Row>
ResPrice BaseEquipData::BreakPrice(const Row& row, int breakNumber) const {
  const Config::ItemBaseInfo& item = GetItemBaseInfo();
  float base = static_cast<float>(row.BreakLevelUpPrice);
  float factor = row.BreakAttrTireParam * static_cast<float>(item.Tire) +
                 row.BreakAttrRankParam * static_cast<float>(item.Rank) +
                 row.BreakAttrLevelParam * static_cast<float>(breakNumber);
  return {row.BreakResType, std::max(1, CeilToInt(factor * base + base))};
}
ResPrice BaseEquipData::GetBreakThroughPrice(int fromBreakLv) const {
  const auto* row = Tables::TbEquipBreakThroughConfig.GetOrDefault(fromBreakLv + 1);
  return row ? BreakPrice(*row, fromBreakLv + 1) : ResPrice{ResType::BreakThrough1, 0};
}
ResPrice BaseEquipData::GetResetPrice() const {
  const auto* row = Tables::TbEquipResetCoinConfig.GetOrDefault(breakLv);
  return row ? BreakPrice(*row, breakLv) : ResPrice{ResType::ResetCoin, 0};
}

// ---- One-key strengthen

struct BaseEquipData::Plan {
  int lv, breakLv;
  ResAmounts cost;
  bool isMoreThanOneLevel = false;  // a step follows the first level-up
};

BaseEquipData::Plan BaseEquipData::PlanStrengthen() const {
  const ResData& wallet = Resources();
  Plan plan{lv, breakLv, {}};
  while (true) {
    bool isBreak = CanBreakThrough(plan.lv, plan.breakLv);
    ResPrice price = isBreak ? GetBreakThroughPrice(plan.breakLv) : GetLevelUpPrice(plan.lv);
    if (price.type == ResType::None || price.amount <= 0) return plan;
    int& cost = plan.cost[price.type];
    if (wallet.GetRes(price.type) - cost < price.amount) return plan;
    cost += price.amount;
    if (plan.lv > lv) plan.isMoreThanOneLevel = true;
    (isBreak ? plan.breakLv : plan.lv)++;
  }
}
bool BaseEquipData::CanOneKeyStrengthen() const { return PlanStrengthen().isMoreThanOneLevel; }
void BaseEquipData::OneKeyStrengthen() {
  Plan plan = PlanStrengthen();
  if (plan.lv == lv && plan.breakLv == breakLv) return;
  for (int reached = breakLv + 1; reached <= plan.breakLv; reached++) LogBreakThrough(reached);
  lv = plan.lv;
  breakLv = plan.breakLv;
  Bag().SaveData();
  for (const auto& [type, amount] : plan.cost) Resources().UseRes(type, amount);
}

// ---- Reset

// The levels are summed up before they are rounded, so a reset may give back a little less than the single steps cost.
ResAmounts BaseEquipData::GetTotalConsumedResources() const {
  const auto* row = Tables::TbEquipLevelUpConfig.GetOrDefault(GetItemBaseTypeInfo().EquipType);
  if (!row) return {};
  ResAmounts consumed;
  float levels = 0;
  for (int level = 1; level < lv; level++) levels += LevelUpCost(level);
  if (levels > 0) consumed[row->LevelUpResType] = CeilToInt(levels);
  for (int number = 1; number <= breakLv; number++)
    if (const auto* step = Tables::TbEquipBreakThroughConfig.GetOrDefault(number)) {
      ResPrice price = BreakPrice(*step, number);
      consumed[price.type] += price.amount;
    }
  return consumed;
}
void BaseEquipData::EquipReset() {
  ResAmounts refund = GetTotalConsumedResources();
  lv = 1;
  breakLv = 0;
  Bag().SaveData();
  for (const auto& [type, amount] : refund) Resources().AddRes(type, amount);
}
