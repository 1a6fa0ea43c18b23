#pragma once
// A thing the player owns: a stack of a resource, or one piece of equipment or one pet (EquipData.h, PetData.h).
#include <utility>

#include "game/config/Item.h"

enum class ElementType;

// A saturating sum: an overflow would turn it into a debt.
inline int AddCounts(int a, int b) { return ToInt(static_cast<double>(a) + b); }

// Saves hold the count as an object of its own: {"v": 12}. Otherwise it is a plain number.
struct ItemCount {
  int v = 0;
  ItemCount(int v = 0) : v(v) {}
  operator int() const { return v; }
  ItemCount& operator+=(int more) { return v = AddCounts(v, more), *this; }
  ItemCount& operator-=(int less) { return v = ToInt(static_cast<double>(v) - less), *this; }
  RECORD_DECLARE()
};

struct ItemData : Referable {
  int itemId = 0;     // of equipment and pets: unique in the bag, never used again; of resources: the same as refItemId
  int refItemId = 0;  // its row in TbItemBaseInfo
  ItemCount count;
  ItemSource source = ItemSource::None;
  bool isLocked = false;  // protected against salvage
  bool isNew = false;     // not yet looked at

  // A new piece of equipment, or an egg, with its affixes rolled. Null when the tables lack the item; throws
  // KeyNotFound when they lack its equipment.
  static std::unique_ptr<ItemData> CreateItemData(int id, int refItemId, ItemSource source);

  // Its rows. A blank one stands in for an item that the tables no longer have, so that an old save opens.
  const Config::ItemBaseInfo& GetItemBaseInfo() const;
  const Config::ItemBaseTypeInfo& GetItemBaseTypeInfo() const;
  bool IsKnown() const;  // false for such an item
  bool IsPaidItem() const { return source == ItemSource::Draw || source == ItemSource::Exchange; }
  bool SetOld() { return std::exchange(isNew, false); }  // whether it was new

  virtual std::vector<std::string> GetEquipAffix() const { return {}; }
  virtual std::vector<ElementType> GetEquipElementType() const { return {}; }  // one may come several times

  static constexpr SavedAs Saved[] = {{"itemId", "id"},
                                      {"refItemId", "ref"},
                                      {"count", "c"},
                                      {"source", "s", SavedAs::UnlessEmpty},
                                      {"isLocked", "isLocked", SavedAs::UnlessEmpty},
                                      {"isNew", "n", SavedAs::UnlessEmpty}};
  RECORD_DECLARE()
};
