#include "game/player/BagData.h"

#include <algorithm>
#include <array>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Weapon.h"
#include "game/player/GameProgressData.h"

namespace {
constexpr int NestCount = 5;

// An item that the tables lack belongs to another version of the game. It stays in the bag, unseen, until it is back.
template <class T>
T* FindItem(OwnedList<T>& list, int itemId) {
  if (itemId == 0) return nullptr;
  T* found = list.FindIf([&](const T& item) { return item.itemId == itemId; });
  return found && found->IsKnown() ? found : nullptr;
}
template <class T, class F>
int Count(const OwnedList<T>& list, F&& fits) {
  int count = 0;
  for (const T& item : list) count += std::invoke(fits, item);
  return count;
}
EquipType TypeOfEquip(const ItemData& item) { return item.GetItemBaseTypeInfo().EquipType; }
}  // namespace

void BagData::InitBagData() {
  if (!isInit) {
    for (int refItemId : {FirstWeapon, FirstNecklace, FirstRing, SecondEgg, FirstEgg})
      if (!equipDataList.FindIf([&](const EquipData& equip) { return equip.refItemId == refItemId; }))
        CreateEquipByItemId(refItemId, ItemSource::Tutorial);
    if (nestDataDict.empty())
      for (int nestNo = 1; nestNo <= NestCount; nestNo++) nestDataDict[nestNo].nestNo = nestNo;
    isInit = true;
    SaveData();
  }
  if (!GetCurrentWeaponData()) {  // also when the tables lack the one that was worn
    auto weapons = GetAllEquipList(EquipType::Weapon, SortType::Rank);
    if (!weapons.empty()) EquipItem(weapons[0]->itemId);
  }
}

// ---- Making and adding

std::unique_ptr<ItemData> BagData::MakeEquipOnlyByItemId(int refItemId, ItemSource source) {
  return ItemData::CreateItemData(++itemGenerateId, refItemId, source);
}
int BagData::CreateEquipByItemId(int refItemId, ItemSource source) {
  AddEquipItem(MakeEquipOnlyByItemId(refItemId, source));
  return itemGenerateId;
}
int BagData::CreateEquipByWeaponName(const std::string& weaponName) {
  if (auto equip = EquipData::CreateEquipData(++itemGenerateId, weaponName, ItemSource::Default)) {
    equip->isNew = false;
    equipDataList.Add(std::move(equip));
  }
  SaveData();
  return itemGenerateId;
}
void BagData::SaveEquipsToBag(std::vector<std::unique_ptr<ItemData>> itemDatas) {
  for (auto& item : itemDatas) AddEquipItem(std::move(item));
}
void BagData::AddEquipItem(std::unique_ptr<ItemData> itemData) {
  if (!itemData) return;
  const ItemData& item = *itemData;
  auto* pet = dynamic_cast<PetData*>(itemData.get());
  auto* equip = dynamic_cast<EquipData*>(itemData.get());
  if (!pet && !equip) return;
  if (equip && item.GetItemBaseInfo().Tire >= Tire::Legendary) equip->isLocked = true;
  itemData.release();
  if (pet)
    petDataList.Add(std::unique_ptr<PetData>(pet));
  else
    equipDataList.Add(std::unique_ptr<EquipData>(equip));
  SaveData();
  CountCollected(item, pet);
}

void BagData::CountCollected(const ItemData& item, bool isPet) {
  using enum TaskConditionType;
  GameProgressData& progress = Progress();
  progress.AddData(isPet ? PetCollect : EquipCollect, 1);
  Tire tire = item.GetItemBaseInfo().Tire;
  if (tire == Tire::Myth) progress.AddData(isPet ? MythPetCollect : MythEquipCollect, 1);
  if (tire == Tire::Myth && TypeOfEquip(item) == EquipType::Weapon) CheckAllMythWeapon();
  if (tire == Tire::Legendary) progress.AddData(isPet ? LegendaryPetCollect : LegendaryEquipCollect, 1);
  if (tire == Tire::Rare) progress.AddData(isPet ? RarePetCollect : RareEquipCollect, 1);
}
// Counts complete sets: one myth weapon of every sub-type.
void BagData::CheckAllMythWeapon() {
  OrderedMap<WeaponSubType, int> counts;
  for (const auto& row : Tables::TbWeaponBaseTypeInfo.DataList()) counts[row.WeaponSubType] = 0;
  for (const EquipData& equip : equipDataList) {
    const Config::ItemBaseInfo& item = equip.GetItemBaseInfo();
    if (item.Tire != Tire::Myth) continue;
    const auto* weapon = Tables::TbWeaponBaseInfo.GetOrDefault(item.EquipName.value_or(""));
    if (int* count = weapon ? counts.Find(weapon->WeaponSubType) : nullptr) ++*count;
  }
  auto fewest = std::ranges::min_element(counts, {}, [](const auto& entry) { return entry.second; });
  if (fewest != counts.end()) Progress().SetMaxData(TaskConditionType::MythWeaponAllTypeCollect, fewest->second);
}

// ---- Finding

EquipData* BagData::GetEquipData(int equipId) { return FindItem(equipDataList, equipId); }
PetData* BagData::GetPetData(int petId) { return FindItem(petDataList, petId); }
BaseEquipData* BagData::GetBaseEquipData(int equipId) {
  if (EquipData* equip = GetEquipData(equipId)) return equip;
  return GetPetData(equipId);
}

// The last key is the place in the bag: items with equal other keys keep the order in which they were obtained.
std::vector<EquipData*> BagData::GetAllEquipList(SortType sortType) {
  using Keys = std::array<int, 6>;
  std::vector<std::pair<Keys, EquipData*>> sorted;
  for (EquipData& equip : equipDataList) {
    if (!equip.IsKnown()) continue;
    const Config::ItemBaseInfo& row = equip.GetItemBaseInfo();
    int rank = -row.Rank, tire = -static_cast<int>(row.Tire), level = -equip.lv, main = -equip.GetMainPropertyValue();
    Keys keys{};
    if (sortType == SortType::Rank) keys = {rank, tire, level, main, row.Id};
    if (sortType == SortType::Tire) keys = {tire, rank, level, main, row.Id};
    if (sortType == SortType::Level) keys = {level, rank, tire, main, row.Id};
    if (sortType == SortType::MainProp) keys = {main, rank, tire, level, row.Id};
    keys.back() = static_cast<int>(sorted.size());
    sorted.emplace_back(keys, &equip);
  }
  std::ranges::sort(sorted, {}, &std::pair<Keys, EquipData*>::first);
  std::vector<EquipData*> list;
  for (const auto& [keys, equip] : sorted) list.push_back(equip);
  return list;
}
std::vector<EquipData*> BagData::GetAllEquipList(EquipType equipType, SortType sortType) {
  std::vector<EquipData*> list = GetAllEquipList(sortType);
  std::erase_if(list, [&](const EquipData* equip) { return TypeOfEquip(*equip) != equipType; });
  return list;
}

// ---- Deleting

bool BagData::DeleteItemById(int itemId) { return DeleteEquipById(itemId) || DeletePetById(itemId); }
bool BagData::DeleteEquipById(int itemId) {
  if (!equipDataList.EraseIf([&](const EquipData& equip) { return equip.itemId == itemId; })) return false;
  CountRecycled(TaskConditionType::EquipRecycleCount);
  return true;
}
bool BagData::DeletePetById(int itemId) {
  if (!petDataList.EraseIf([&](const PetData& pet) { return pet.itemId == itemId; })) return false;
  CountRecycled(TaskConditionType::PetRecycleCount);
  return true;
}
void BagData::CountRecycled(TaskConditionType ofKind) {
  SaveData();
  GameProgressData& progress = Progress();
  progress.AddData(TaskConditionType::Recycle, 1);
  progress.AddData(ofKind, 1);
}

// ---- Wearing

void BagData::EquipItem(int itemId) {
  ItemData* item = GetItemBaseData(itemId);
  if (!item) return;
  EquipType slot = TypeOfEquip(*item);
  EquippedItems[slot] = itemId;
  SaveData();
  EquipChangeEvent.Send(slot, itemId);
}
std::vector<ItemData*> BagData::GetAllEquippedItems() {
  std::vector<ItemData*> worn;
  for (EquipType slot : {EquipType::Weapon, EquipType::Necklace, EquipType::Ring, EquipType::Pet})
    if (ItemData* item = GetCurrentEquipData(slot)) worn.push_back(item);
  return worn;
}

// ---- Room

bool BagData::CheckEquipBagIsFull(EquipType equipType) const {
  if (equipType == EquipType::Pet)
    return Count(petDataList, [](const PetData& pet) { return !pet.IsEgg; }) >= MaxEquipCount;
  return Count(equipDataList, [&](const EquipData& equip) { return TypeOfEquip(equip) == equipType; }) >= MaxEquipCount;
}
bool BagData::CheckIsEggFull() const { return Count(petDataList, &PetData::IsEgg) >= MaxEquipCount; }
EquipType BagData::GetFullEquip() const {
  for (EquipType type : {EquipType::Weapon, EquipType::Ring, EquipType::Necklace, EquipType::Pet})
    if (CheckEquipBagIsFull(type)) return type;
  return EquipType::None;
}
bool BagData::CheckEquipFull() const {
  EquipType full = GetFullEquip();
  if (full == EquipType::None) return false;
  std::string type = Localization::GetString("EquipType:" + std::string(EnumName(full)));
  ShowQuickTipText(FormatText(Localization::GetString("Tip.EquipBagFull"), type));
  return true;
}

// ---- Marks

void BagData::LockEquipById(int itemId, bool isLock) {
  ItemData* item = GetItemBaseData(itemId);
  if (!item) return;
  item->isLocked = isLock;
  SaveData();
}
void BagData::SetOld(ItemData* item) {
  if (item && item->SetOld()) isDirty = true;
}
void BagData::SaveDataIfDirty() {
  if (isDirty) SaveData();
}
void BagData::SaveData() {
  GameDataBase::SaveData();
  isDirty = false;
}

// ---- Re-rolling

void BagData::LockEquipAffix(int weaponId, int affixSlotIndex, bool isLock) {
  if (EquipData* equip = GetEquipData(weaponId)) equip->SetLock(affixSlotIndex, isLock);
  SaveData();
}
EquipData* BagData::RemakeEquip(int weaponId) {
  EquipData* equip = GetEquipData(weaponId);
  if (equip) equip->RemakeEquip();
  return equip;
}
void BagData::ConfirmRemakeEquip(EquipData& equipData) {
  equipData.ConfirmRemake();
  SaveData();
}
