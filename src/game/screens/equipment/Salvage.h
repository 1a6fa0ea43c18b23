#pragma once
// Taking equipment, pets and eggs apart: the same rules wherever the player does it.
#include <functional>

#include "game/player/EquipData.h"

using ItemIds = OrderedSet<int>;  // running item ids

// What they yield together, in the order in which each resource first comes.
ResAmounts GetRecycleRes(const ItemIds& itemIds);
// Goes on at once, or asks first when one of them is Legendary or better, or has four break-throughs.
void CheckHighValueEquip(const ItemIds& itemIds, std::function<void()> recycle);
// Deletes them and pays for those that were still there.
void RecycleItems(const ItemIds& itemIds);

// Asks whether a locked item may go, and then unlocks it first.
void AskToUnlock(int itemId, std::function<void()> goOn);

// The window that takes many apart at once. `closeAction` runs when the player closes it.
void ShowRecycle(EquipType equipType, std::function<void()> closeAction);
void ShowRecyclePet(bool isEgg, std::function<void()> closeAction);
