#pragma once
// Salvage of equipment, pets and eggs: the same rules in every window.
#include <functional>

#include "game/player/EquipData.h"

using ItemIds = OrderedSet<int>;  // running item ids

// Their total yield, in the order in which each resource first occurs.
ResAmounts GetRecycleRes(const ItemIds& itemIds);
// Calls `recycle`; asks first when one of them is Legendary or better, or has four break-throughs.
void CheckHighValueEquip(const ItemIds& itemIds, std::function<void()> recycle);
// Deletes them and pays for those that were still there.
void RecycleItems(const ItemIds& itemIds);

// Asks before it unlocks the item and calls `goOn`.
void AskToUnlock(int itemId, std::function<void()> goOn);

// Open the window that salvages many items at once. `closeAction` runs when the player closes it.
void ShowRecycle(EquipType equipType, std::function<void()> closeAction);
void ShowRecyclePet(bool isEgg, std::function<void()> closeAction);
