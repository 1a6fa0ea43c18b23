#pragma once
// Items, resources, rewards and drop pools.
#include "game/config/Table.h"

enum class ResType;

ENUM(ItemType, None = 0, Res = 1, Equip = 2, Item = 3, Box = 4, Skin = 5, Title = 6, Bg = 7, All = 8)

ENUM(ItemSource, None = 0, Default = 1, Loot = 2, Draw = 3, Exchange = 4, Tutorial = 5, All = 6)

ENUM(EquipType, None = 0, Weapon = 1, Necklace = 2, Ring = 3, Pet = 4, All = 5)

ENUM(Tire, None = 0, Common = 1, Uncommon = 2, Rare = 3, Legendary = 4, Myth = 5, Eternity = 6, All = 7)

ENUM(SortType, None = 0, Rank = 1, Tire = 2, Level = 3, MainProp = 4, All = 5)

// Skins, titles and backgrounds: worn for show, owned at most once.
constexpr bool IsLook(ItemType type) {
  return type == ItemType::Skin || type == ItemType::Title || type == ItemType::Bg;
}

namespace Config {
struct EquipBaseInfo;
struct ItemBaseTypeInfo;

struct ItemBaseInfo {
  int Id = 0;
  int ItemBaseType = 0;
  int Rank = 0;
  ::Tire Tire{};
  std::optional<std::string> EquipName;
  int MaxLevel = 0;  // of equipment and pets
  const ItemBaseTypeInfo* ItemBaseType_Ref = nullptr;
  const EquipBaseInfo* EquipName_Ref = nullptr;
  RECORD_DECLARE()
};

struct ItemBaseTypeInfo {
  int Id = 0;
  std::string ItemShowName;
  std::string ItemShowType;
  std::string ItemShowTypeDetail;  // after a tap on the type; "" for nothing
  std::string ItemShowDesc;
  std::string ItemShowAccess;  // where it comes from; the key names the sources: game/common/CheckOrigins.h
  std::string ItemIcon;
  ::ItemType ItemType{};
  ::EquipType EquipType{};
  bool HideInBag = false;  // the list of resources leaves it out
  RECORD_DECLARE()
};

struct ResMap {
  ::ResType ResType{};
  int Id = 0;            // its item
  int MinDropCount = 0;  // in one find of a battle
  int MaxDropCount = 0;
  float DropNumberTimesRatio = 0;   // how far the factors of stage and wave raise that: 0 not at all
  bool AutoRestoreByDay = false;    // filled up every day
  int RestoreMaxLimit = 0;          // to this amount
  std::string ConnectActivityMode;  // given only while this activity runs; "" always
  const ItemBaseInfo* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct ItemDropWeightBean {
  int ItemId = 0;
  int ItemWeight = 0;
  int RareWeight = 0;  // in draws that ask for the rare tiers alone
  const ItemBaseInfo* ItemId_Ref = nullptr;
  RECORD_DECLARE()
};

struct ItemDropPool {
  std::string PoolName;
  int PoolWeight = 0;  // among the pools of one drop
  std::vector<ItemDropWeightBean> ItemWeightList;
  RECORD_DECLARE()
};

struct RewardBean {
  int ItemId = 0;
  int Count = 0;
  const ItemBaseInfo* ItemId_Ref = nullptr;
  RECORD_DECLARE()
};

struct ResDropBean {
  ::ResType ResType{};
  float Ratio = 0;  // chance, before it is scaled to the number of drops that the stage plans
  RECORD_DECLARE()
};

struct GachaFixedBean {
  int DrawNumber = 0;         // of the pool, from 1 on
  std::vector<int> ItemList;  // one of them
  std::vector<const ItemBaseInfo*> ItemList_Ref;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ItemBaseInfo::Id> TbItemBaseInfo;
extern MapTable<&Config::ItemBaseTypeInfo::Id> TbItemBaseTypeInfo;
extern MapTable<&Config::ItemDropPool::PoolName> TbItemDropPool;
extern MapTable<&Config::ResMap::ResType> TbResMap;
}  // namespace Tables
