#include "game/player/TowerUpgradeData.h"

#include "game/config/AttributeType.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"

using Tables::TbTowerUpgradeInfo;

void TowerUpgradeData::InitData() {
  attrLevelDict[AttributeType::atk] = 1;
  attrLevelDict[AttributeType::hp] = 1;
}

float TowerUpgradeData::GetAttrTimesValue(AttributeType attributeType) const {
  int level = GetAttrLevel(attributeType);
  if (level == 0) return 0;
  if (const auto* row = GetCurrentUpgradeInfo(attributeType)) return row->Value;
  Log::Error("获取TbTowerUpgradeInfo出错{}_{}", EnumName(attributeType), level);
  return 0;
}

const Config::TowerUpgradeInfo* TowerUpgradeData::GetCurrentUpgradeInfo(AttributeType attributeType) const {
  int level = GetAttrLevel(attributeType);
  while (level > 1 && !TbTowerUpgradeInfo.Get(attributeType, level)) level--;  // the tables may have lost the highest
  return TbTowerUpgradeInfo.Get(attributeType, level);
}
const Config::TowerUpgradeInfo* TowerUpgradeData::GetNextUpgradeInfo(AttributeType attributeType) const {
  return TbTowerUpgradeInfo.Get(attributeType, GetAttrLevel(attributeType) + 1);
}

bool TowerUpgradeData::PayAndUpgrade(AttributeType attributeType) {
  const Config::TowerUpgradeInfo* next = GetNextUpgradeInfo(attributeType);
  if (!next || !Resources().Pay(ResType::Hammer, next->Price)) return false;
  UpgradeAttrLevel(attributeType);
  return true;
}
void TowerUpgradeData::UpgradeAttrLevel(AttributeType attributeType) {
  attrLevelDict[attributeType]++;
  SaveData();
}

bool TowerUpgradeData::HasAnyUpgradable() const {
  if (!Unlocks().IsUseUnlock("towerUpgradeSystem")) return false;
  int hammers = Resources().GetRes(ResType::Hammer);
  return std::ranges::any_of(TbTowerUpgradeInfo.DataList(), [&](const Config::TowerUpgradeInfo& row) {
    return row.AttributeType != AttributeType::None && row.Id == GetAttrLevel(row.AttributeType) + 1 &&
           hammers >= row.Price;
  });
}
