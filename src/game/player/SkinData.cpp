#include "game/player/SkinData.h"

#include <algorithm>

#include "base/Contains.h"
#include "base/Log.h"
#include "game/common/GameEvents.h"
#include "game/config/Item.h"

void SkinData::InitSkinData() {
  if (isInit) return;
  UnlockSkin(defaultSkinId, false);
  EquippedSkins = {{ItemType::Skin, defaultSkinId}, {ItemType::Bg, 0}, {ItemType::Title, 0}};
  isInit = true;
  SaveData();
}

// The kind that has a new mark now; none when nothing was marked.
std::optional<ItemType> SkinData::Unlock(int itemId, bool setNew) {
  unlockSkinList.push_back(itemId);
  const Config::ItemBaseTypeInfo* row = Tables::TbItemBaseTypeInfo.GetOrDefault(itemId);
  if (!setNew || !row) return {};
  std::vector<int>& marked = NewSkins[row->ItemType];
  if (!Contains(marked, itemId)) marked.push_back(itemId);
  return row->ItemType;
}
void SkinData::UnlockSkin(int itemId, bool setNew) {
  if (IsUnlock(itemId)) return;
  std::optional<ItemType> marked = Unlock(itemId, setNew);
  SaveData();
  if (marked) RefreshSkinRedDotState(marked);
}
void SkinData::UnlockSkins(const std::vector<int>& itemIdList) {
  if (itemIdList.empty()) return;
  OrderedSet<ItemType> marked;
  for (int itemId : itemIdList)
    if (!IsUnlock(itemId))
      if (auto kind = Unlock(itemId, true)) marked.Add(*kind);
  SaveData();
  for (ItemType kind : marked) RefreshSkinRedDotState(kind);
}
void SkinData::UnlockAllSkin() {
  for (const Config::ItemBaseTypeInfo& row : Tables::TbItemBaseTypeInfo.DataList())
    if (IsLook(row.ItemType)) UnlockSkin(row.Id, true);
}

void SkinData::SaveSkin(ItemType itemType, int itemId) {
  if (!IsLook(itemType)) return Log::Error("不能保存非皮肤类型");
  if (itemType == ItemType::Skin && itemId == 0) return Log::Error("英雄皮肤不能卸下");
  if (itemId != 0 && !IsUnlock(itemId)) return Log::Error("皮肤未解锁, itemId:{}", itemId);
  if (GetEquipSkinId(itemType) == itemId) return;
  EquippedSkins[itemType] = itemId;
  RemoveFromNewSkins(itemType, itemId, false);
  SaveAndRefresh(itemType);
}

bool SkinData::IsUnlock(int itemId) const { return Contains(unlockSkinList, itemId); }
// One that the tables lack belongs to another version of the game: it has no picture until it is back.
int SkinData::GetEquipSkinId(ItemType itemType) const {
  const int worn = EquippedSkins.Get(itemType);
  if (!worn || Tables::TbItemBaseTypeInfo.GetOrDefault(worn)) return worn;
  return itemType == ItemType::Skin ? defaultSkinId : 0;
}
std::string SkinData::GetSkinIcon(int itemId) {
  const Config::ItemBaseTypeInfo* row = Tables::TbItemBaseTypeInfo.GetOrDefault(itemId);
  return row ? row->ItemIcon : "";
}
std::string SkinData::GetSkinShowPic(int itemId) {
  std::string icon = GetSkinIcon(itemId);
  return icon.empty() ? icon : icon + "_show";
}
std::string SkinData::GetSkinJoyPic(int itemId) {
  std::string icon = GetSkinIcon(itemId);
  return icon.empty() ? icon : icon + "_joy";
}

bool SkinData::HasAnyNewSkin() const {
  return std::ranges::any_of(NewSkins, [](const auto& entry) { return !entry.second.empty(); });
}
void SkinData::ClearNewSkins(ItemType itemType, bool saveAfterClear) {
  if (!HasNewSkin(itemType)) return;
  NewSkins[itemType].clear();
  if (saveAfterClear) SaveAndRefresh(itemType);
}
void SkinData::RemoveFromNewSkins(ItemType itemType, int itemId, bool saveAfterRemove) {
  std::vector<int>* marked = NewSkins.Find(itemType);
  if (marked && std::erase(*marked, itemId) > 0 && saveAfterRemove) SaveAndRefresh(itemType);
}
void SkinData::SaveAndRefresh(ItemType itemType) {
  SaveData();
  RefreshSkinRedDotState(itemType);
}
void SkinData::RefreshSkinRedDotState(std::optional<ItemType> itemType) {
  OnSkinRedDotStateChange.Send(itemType ? std::string(EnumName(*itemType)) : "all");
}
