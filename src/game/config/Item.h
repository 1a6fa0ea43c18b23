#pragma once
// Items, resources, rewards and drop pools.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct EquipBaseInfo;
struct ItemBaseTypeInfo;

struct ItemBaseInfo {
  int Id = 0;            // the item id
  int ItemBaseType = 0;  // id of the item's type row in TbItemBaseTypeInfo
  int Rank = 0;
  ::Tire Tire{};                         // rarity tier of the item
  std::optional<std::string> EquipName;  // name of the equipment definition of an equipment or pet item
  int MaxLevel = 0;                      // highest level of an equipment or pet item
  const ItemBaseTypeInfo* ItemBaseType_Ref = nullptr;
  const EquipBaseInfo* EquipName_Ref = nullptr;
  RECORD_HERE()
};

struct ItemBaseTypeInfo {
  int Id = 0;                // the item type id, named by ItemBaseInfo.ItemBaseType
  std::string ItemShowName;  // localisation key of the display name of the items of this type
  std::string ItemShowType;
  std::string ItemShowTypeDetail;
  std::string ItemShowDesc;
  std::string ItemShowAccess;
  std::string ItemIcon;     // asset location of the item's icon sprite, loaded into item and reward widgets
  ::ItemType ItemType{};    // kind of the items of this type
  ::EquipType EquipType{};  // slot kind of an equipment item (Weapon, Necklace, Ring, Pet)
  bool HideInBag = false;
  RECORD_HERE()
};

struct ResMap {
  ::ResType ResType{};  // the resource kind
  int Id = 0;           // item id of the resource in TbItemBaseInfo
  int MinDropCount = 0;
  int MaxDropCount = 0;             // upper bound, included, of that base count
  float DropNumberTimesRatio = 0;   // how strongly the battle's drop-number multipliers raise the count
  bool AutoRestoreByDay = false;    // refilled once a day
  int RestoreMaxLimit = 0;          // amount the daily refill raises the resource to
  std::string ConnectActivityMode;  // name of an activity mode
  const ItemBaseInfo* Id_Ref = nullptr;
  RECORD_HERE()
};

struct ItemDropWeightBean {
  int ItemId = 0;      // item id in TbItemBaseInfo
  int ItemWeight = 0;  // draw weight of the item
  int RareWeight = 0;
  const ItemBaseInfo* ItemId_Ref = nullptr;
  RECORD_HERE()
};

struct ItemDropPool {
  std::string PoolName;  // name of the pool
  int PoolWeight = 0;    // weight of the pool when an equipment drop is given several pool names
  std::vector<ItemDropWeightBean> ItemWeightList;  // the items of the pool with their weights
  RECORD_HERE()
};

struct RewardBean {
  int ItemId = 0;  // item id in TbItemBaseInfo of what is granted, shown or paid
  int Count = 0;   // amount granted, shown or paid
  const ItemBaseInfo* ItemId_Ref = nullptr;
  RECORD_HERE()
};

struct ResDropBean {
  ::ResType ResType{};  // resource kind that may drop
  float Ratio = 0;      // chance, from 0 to 1, that a killed enemy drops this resource
  RECORD_HERE()
};

struct GachaFixedBean {
  int DrawNumber = 0;         // draw count of a gacha pool at which this rule applies
  std::vector<int> ItemList;  // item ids in TbItemBaseInfo
  std::vector<const ItemBaseInfo*> ItemList_Ref;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ItemBaseInfo::Id> TbItemBaseInfo;
extern MapTable<&Config::ItemBaseTypeInfo::Id> TbItemBaseTypeInfo;
extern MapTable<&Config::ItemDropPool::PoolName> TbItemDropPool;
extern MapTable<&Config::ResMap::ResType> TbResMap;
}  // namespace Tables
