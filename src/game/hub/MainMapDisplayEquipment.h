#pragma once
// Weapons that an entity on the island only shows.
#include "game/battle/entity/EntityLoader.h"

namespace MainMapDisplayEquipment {
// The weapon with this id in the bag. Returns the serial id of its show.
int CreateWeapon(int weaponId, EntityLogic& attachToEntity, EntityLoader::Shown successAction = nullptr);
void RemoveEquip(int serialId);  // also one that has not arrived yet
}  // namespace MainMapDisplayEquipment
