#pragma once
// Something that the player receives or is shown.
#include "game/config/Item.h"

struct ItemReward {
  int itemId =
      0;  // of equipment and pets that were granted: the itemId of the piece in the bag; else its config item id
  int count = 0;
  ItemType itemType = ItemType::None;  // None: that of the item's type row
  bool operator==(const ItemReward&) const = default;
  RECORD(ItemReward, itemId, count)
};

template <>
struct std::hash<ItemReward> {
  size_t operator()(const ItemReward& reward) const {
    return std::hash<int>{}(reward.itemId) * 31 + std::hash<int>{}(reward.count);
  }
};
