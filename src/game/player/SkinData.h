#pragma once
// Skins, titles and backgrounds: which are unlocked, worn, and not yet looked at. A kind is one of these three values
// of ItemType; the row of an item in TbItemBaseTypeInfo, under its own item id, tells its kind and picture.
#include <optional>

#include "game/save/GameDataBase.h"

enum class ItemType;

class SkinData : public GameDataBase {
 public:
  static constexpr int defaultSkinId = 1300000;

  OrderedMap<ItemType, int> EquippedSkins;  // item id worn of each kind; 0 means none
  std::vector<int> unlockSkinList;          // item ids in the order unlocked
  bool isInit = false;                      // the first ones were given
  OrderedMap<ItemType, std::vector<int>> NewSkins;

  void InitSkinData();
  void UnlockSkin(int itemId, bool setNew);
  void UnlockSkins(const std::vector<int>& itemIdList);  // as new ones
  void UnlockAllSkin();                                  // for developer pages
  // Wears it; 0 takes off what is worn, which a hero's skin does not allow.
  void SaveSkin(ItemType itemType, int itemId);

  bool IsUnlock(int itemId) const;
  int GetEquipSkinId(ItemType itemType) const;
  static std::string GetSkinIcon(int itemId);
  static std::string GetSkinShowPic(int itemId);  // the large picture
  static std::string GetSkinJoyPic(int itemId);   // the hero cheering in this skin

  bool HasAnyNewSkin() const;
  bool HasNewSkin(ItemType itemType) const { return !GetNewSkinList(itemType).empty(); }
  std::vector<int> GetNewSkinList(ItemType itemType) const { return NewSkins.Get(itemType); }
  // Without saving, the change is written with the next save, and no red dot is refreshed.
  void ClearNewSkins(ItemType itemType, bool saveAfterClear);
  void RemoveFromNewSkins(ItemType itemType, int itemId, bool saveAfterRemove);
  static void RefreshSkinRedDotState(std::optional<ItemType> itemType = {});

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  std::optional<ItemType> Unlock(int itemId, bool setNew);
  void SaveAndRefresh(ItemType itemType);
};

SkinData& Skins();  // of the current profile
