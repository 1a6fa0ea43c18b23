#include "game/hub/MainMapDisplayEquipment.h"

#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/player/BagData.h"

int MainMapDisplayEquipment::CreateWeapon(int weaponId, EntityLogic& attachToEntity,
                                          EntityLoader::Shown successAction) {
  const EquipData* item = Bag().GetEquipData(weaponId);
  if (!item) {
    Log::Error("weaponName is null");
    return 0;
  }
  const std::string& name = item->GetEquipBaseInfo().EquipName;
  const auto hold = [holder = Ref(&attachToEntity), successAction = std::move(successAction)](EntityLogic& weapon) {
    if (!holder) return GameEntities().HideEntity(&weapon);
    EntityModule::AttachEntity(weapon, *holder);
    weapon.GetNode().SetLocal({}, {});
    if (successAction) successAction(weapon);
  };
  return GameEntities().ShowEntity<BattleEntityWeaponBase>(
      Tables::TbWeaponBaseInfo.Get(name).CustomWeaponPrefab.value_or(name), "Default", hold,
      BattleEntityWeaponInfo::Create(nullptr, weaponId, name));
}

void MainMapDisplayEquipment::RemoveEquip(int serialId) { GameEntities().HideEntity(serialId); }
