#pragma once
// A player with an empty bag, and tables with items of most kinds.
#include "game/common/GameEvents.h"
#include "game/config/Equip.h"
#include "game/config/EquipActor.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/Weapon.h"
#include "tests/game/player/SaveFixture.h"

enum class TaskConditionType;

struct BagFixture : SaveFixture {
  enum : int {
    Sword = 21,
    RareSword,
    MythSword,
    MythBow,
    LegendaryNecklace = 31,
    Ring = 41,
    Egg = 51,
    LegendaryEgg,
    Unmakeable = 61,  // its equipment is missing
    Box = 71,
    Skin = 1300000,
    NewSkin,
    Title = 1400001
  };
  // The item id of a resource.
  static int ItemOf(ResType type) { return 1000 + static_cast<int>(type); }

  std::vector<Config::EquipBaseInfo> equipRows;
  std::vector<Config::ItemBaseInfo> itemRows;
  Config::GameConfig config{.DefaultRes = {{.ItemId = ItemOf(ResType::Screw), .Count = 50}},
                            .AffixRankRatio = {0, 0.2f},
                            .AffixTireRatio = {0, 0, 0, 0.5f, 1},
                            .DefaultMaxEnergy = 30,
                            .EnergyAddTime = 300};

  BagFixture() {
    GiveItems();
    GiveEquipment();
    GiveTables();
  }

  void GiveItems() {
    std::vector<Config::ItemBaseTypeInfo> types = {
        {.Id = 1, .ItemType = ItemType::Res},
        {.Id = 2, .ItemShowType = "weapon", .ItemType = ItemType::Equip, .EquipType = EquipType::Weapon},
        {.Id = 3, .ItemType = ItemType::Equip, .EquipType = EquipType::Necklace},
        {.Id = 4, .ItemType = ItemType::Equip, .EquipType = EquipType::Ring},
        {.Id = 5, .ItemType = ItemType::Equip, .EquipType = EquipType::Pet},
        {.Id = 7, .ItemType = ItemType::Box},
        {.Id = Skin, .ItemIcon = "fox", .ItemType = ItemType::Skin},
        {.Id = NewSkin, .ItemType = ItemType::Skin},
        {.Id = Title, .ItemType = ItemType::Title}};
    tables.Set(Tables::TbItemBaseTypeInfo, types);

    std::vector<Config::ResMap> resources;
    for (int type = 1; type < static_cast<int>(ResType::All); type++) {
      int id = ItemOf(static_cast<ResType>(type));
      itemRows.push_back({.Id = id, .ItemBaseType = 1});
      resources.push_back({.ResType = static_cast<ResType>(type), .Id = id});
    }
    resources[static_cast<int>(ResType::EndlessTicket) - 1].ConnectActivityMode = "endless";
    for (ResType daily : {ResType::SweepTicket, ResType::AdTicket, ResType::TowerTicket}) {
      resources[static_cast<int>(daily) - 1].AutoRestoreByDay = true;
      resources[static_cast<int>(daily) - 1].RestoreMaxLimit = 5;
    }
    tables.Set(Tables::TbResMap, resources);

    itemRows.push_back({.Id = Unmakeable, .ItemBaseType = 2, .EquipName = "missing"});
    itemRows.push_back({.Id = Box, .ItemBaseType = 7});
    for (int look : {Skin, NewSkin, Title}) itemRows.push_back({.Id = look, .ItemBaseType = look});
  }

  void GiveEquipment() {
    AddEquip(Sword, 2, 1, Tire::Common);
    AddEquip(RareSword, 2, 2, Tire::Rare);
    AddEquip(MythSword, 2, 1, Tire::Myth);
    AddEquip(MythBow, 2, 1, Tire::Myth);
    AddEquip(LegendaryNecklace, 3, 1, Tire::Legendary);
    AddEquip(Ring, 4, 1, Tire::Common);
    AddEquip(Egg, 5, 1, Tire::Rare);
    AddEquip(LegendaryEgg, 5, 2, Tire::Legendary);
    using Weapons = std::vector<Config::WeaponBaseInfo>;
    tables.Set(Tables::TbWeaponBaseInfo, Weapons{{"21", 10, WeaponType::Melee, WeaponSubType::Katana},
                                                 {"22", 20, WeaponType::Melee, WeaponSubType::Katana},
                                                 {"23", 30, WeaponType::Melee, WeaponSubType::Katana},
                                                 {"24", 30, WeaponType::Range, WeaponSubType::Bow}});
    tables.Set(Tables::TbWeaponBaseTypeInfo,
               std::vector<Config::WeaponBaseTypeInfo>{{WeaponSubType::Katana}, {WeaponSubType::Bow}});
    tables.Set(Tables::TbNecklaceBaseInfo, std::vector<Config::NecklaceBaseInfo>{{"31", 100, 0.1f}});
    tables.Set(Tables::TbRingBaseInfo, std::vector<Config::RingBaseInfo>{{"41", 50, 0.2f}});
    tables.Set(Tables::TbPetBaseInfo,
               std::vector<Config::PetBaseInfo>{{.EquipName = "51", .HatchingTime = 3600, .PetRecycle = 8},
                                                {.EquipName = "52", .HatchingTime = 60}});
  }
  void AddEquip(int id, int type, int rank, Tire tire) {
    itemRows.push_back({id, type, rank, tire, std::to_string(id), 60});
    equipRows.push_back({.EquipName = std::to_string(id), .RecycleRes = 4, .SuperRecyleRes = 2});
  }

  // Call it again after changing the rows above, before the profile starts.
  void GiveTables() {
    tables.Set(Tables::TbEquipBaseInfo, equipRows);
    tables.Set(Tables::TbItemBaseInfo, itemRows);
    tables.Set(Tables::TbGameConfig, std::vector{config});
  }

  static BagData& Bag() { return Profile().bagData; }
  static ResData& Wallet() { return Profile().resData; }
  static int Count(TaskConditionType condition) { return Profile().progressData.GetData(condition); }
  static EquipData& Make(int refItemId, ItemSource source = ItemSource::Default) {
    return *Bag().GetEquipData(Bag().CreateEquipByItemId(refItemId, source));
  }
  static PetData& MakePet(int refItemId) {
    return *Bag().GetPetData(Bag().CreateEquipByItemId(refItemId, ItemSource::Default));
  }
};
