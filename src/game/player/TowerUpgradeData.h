#pragma once
// Levels to which the player has raised the attributes of all towers, up to the last row that an attribute has in
// TbTowerUpgradeInfo.
#include "game/save/GameDataBase.h"

enum class AttributeType;

namespace Config {
struct TowerUpgradeInfo;
}

class TowerUpgradeData : public GameDataBase {
 public:
  OrderedMap<AttributeType, int> attrLevelDict;  // 0 where absent

  void InitData() override;

  int GetAttrLevel(AttributeType attributeType) const { return attrLevelDict.Get(attributeType); }
  float GetAttrTimesValue(AttributeType attributeType) const;  // what towers gain, as a share of their own value
  const Config::TowerUpgradeInfo* GetCurrentUpgradeInfo(AttributeType attributeType) const;  // null at level 0
  const Config::TowerUpgradeInfo* GetNextUpgradeInfo(AttributeType attributeType) const;     // null after the last one
  bool IsMaxLevel(AttributeType attributeType) const { return !GetNextUpgradeInfo(attributeType); }
  bool PayAndUpgrade(AttributeType attributeType);     // false, and nothing changes, when it is maxed or too expensive
  void UpgradeAttrLevel(AttributeType attributeType);  // gives a level without a price
  bool HasAnyUpgradable() const;                       // something that the player can pay now

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

TowerUpgradeData& TowerUpgrades();  // of the current profile
