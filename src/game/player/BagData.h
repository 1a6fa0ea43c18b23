#pragma once
// Equipment, pets and eggs that the player owns, which of them are worn, and the nests. Rewards of every kind enter the
// profile here. Refer to items by `Ref` or itemId: a salvaged one is gone at once. An itemId of 0 means none.
#include "game/common/ItemReward.h"
#include "game/player/EquipData.h"
#include "game/player/PetData.h"
#include "game/save/GameDataBase.h"

enum class TaskConditionType;

class BagData : public GameDataBase {
 public:
  // Of each type, and of eggs. Not enforced: ask CheckEquipFull first, which ignores eggs.
  static constexpr int MaxEquipCount = 1000;

  bool isInit = false;                       // the first items were given
  OwnedList<PetData> petDataList;            // pets and eggs, in the order obtained
  OrderedMap<int, NestData> nestDataDict;    // by nest number
  int itemGenerateId = 0;                    // the itemId given last
  OwnedList<EquipData> equipDataList;        // in the order obtained
  OrderedMap<EquipType, int> EquippedItems;  // itemId worn in each slot

  // ---- Items
  void InitBagData();
  // Returns the new itemId, which refers to nothing when the tables lack the item.
  int CreateEquipByItemId(int refItemId, ItemSource source);
  int CreateEquipByWeaponName(const std::string& weaponName);  // neither new, nor locked, nor counted as collected
  // For items that are shown before they enter the bag. Null when the tables lack the item.
  std::unique_ptr<ItemData> MakeEquipOnlyByItemId(int refItemId, ItemSource source);
  void AddEquipItem(std::unique_ptr<ItemData> itemData);
  void SaveEquipsToBag(std::vector<std::unique_ptr<ItemData>> itemDatas);

  EquipData* GetEquipData(int equipId);
  PetData* GetPetData(int petId);
  BaseEquipData* GetBaseEquipData(int equipId);  // either of them
  ItemData* GetItemBaseData(int itemId) { return GetBaseEquipData(itemId); }
  std::vector<EquipData*> GetAllEquipList(SortType sortType);
  std::vector<EquipData*> GetAllEquipList(EquipType equipType, SortType sortType);

  // A worn item stays in EquippedItems when it is deleted, and reads as none.
  bool DeleteItemById(int itemId);
  bool DeleteEquipById(int itemId);
  bool DeletePetById(int itemId);

  void EquipItem(int itemId);
  ItemData* GetCurrentEquipData(EquipType equipType) { return GetItemBaseData(EquippedItems.Get(equipType)); }
  EquipData* GetCurrentWeaponData() { return GetEquipData(EquippedItems.Get(EquipType::Weapon)); }
  std::vector<ItemData*> GetAllEquippedItems();  // weapon, necklace, ring, pet

  bool CheckEquipBagIsFull(EquipType equipType) const;
  bool CheckIsEggFull() const;
  EquipType GetFullEquip() const;  // None when there is room everywhere
  bool CheckEquipFull() const;     // and tells the player

  void LockEquipById(int itemId, bool isLock);
  // Players look at many new items in a row: windows save this once, when they close.
  void SetEquipOld(int itemId) { SetOld(GetEquipData(itemId)); }
  void SetPetOld(int itemId) { SetOld(GetPetData(itemId)); }
  void SaveDataIfDirty();
  void SaveData() override;

  // Re-rolling affixes: see EquipData. The caller has paid.
  void LockEquipAffix(int weaponId, int affixSlotIndex, bool isLock);
  EquipData* RemakeEquip(int weaponId);
  void ConfirmRemakeEquip(EquipData& equipData);
  void GiveUpRemakeEquip(EquipData& equipData) { equipData.GiveUpRemake(); }

  // ---- Rewards. They return what was granted, for the reward window. An equipment reward is one piece, whatever its
  // count says. RewardBeans of an activity that does not run are skipped, ItemRewards are not.
  std::vector<ItemReward> GetRewards(const std::vector<Config::RewardBean>& rewards);
  std::vector<ItemReward> GetRewards(const std::vector<ItemReward>& rewards);

  // ---- What a new player owns, by ids of TbItemBaseInfo. The tutorial leads to these pieces.
  static constexpr int FirstWeapon = 21600110, FirstNecklace = 22100110, FirstRing = 23100110;
  static constexpr int FirstEgg = 24100120, SecondEgg = 24100110;

  // ---- Nests and pets
  std::vector<PetData*> GetAllEggList(SortType sortType) { return SortedPets(true, sortType); }
  std::vector<PetData*> GetAllPetList(SortType sortType) { return SortedPets(false, sortType); }
  NestData* GetNestData(int nestNo) { return nestDataDict.Find(nestNo); }
  int GetOneEmptyNestNo() const;  // 0 when none can be used
  bool HaveHatchingFinishEgg();
  // Restarts eggs whose hatching began while the clock was ahead: until the clock reaches that time again, they would
  // make no progress, even with an hourglass.
  void CheckHatchingStart();
  // Exchanges two affixes; the window has paid, and deletes the second pet itself.
  void RemixPetAffix(int basePetId, int baseAffixIndex, int usePetId, int useAffixIndex);

  // ---- Choice of drops: the config id of one item, 0 for no drop. An empty list of tiers allows all. Only
  // RareTireList draws by the rare weights.
  using TireList = std::vector<Tire>;
  static inline const TireList NormalTireList{Tire::Common, Tire::Uncommon};
  static inline const TireList RareTireList{Tire::Uncommon, Tire::Rare, Tire::Legendary, Tire::Myth, Tire::Eternity};
  static inline const TireList AllTireList{Tire::Common,    Tire::Uncommon, Tire::Rare,
                                           Tire::Legendary, Tire::Myth,     Tire::Eternity};
  static int ChooseEquipByDropPoolList(const std::vector<std::string>& dropPoolList, const std::vector<int>& rankList,
                                       const TireList& tireList = {});
  static int ChooseEquipByDropPool(const std::string& dropPool, const std::vector<int>& rankList,
                                   const TireList& tireList);

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  bool isDirty = false;

  void SetOld(ItemData* item);
  void CountCollected(const ItemData& item, bool isPet);
  void CheckAllMythWeapon();
  void CountRecycled(TaskConditionType ofKind);
  std::vector<PetData*> SortedPets(bool areEggs, SortType sortType);
};

BagData& Bag();  // of the current profile
