// A figure of the hero that only shows the equipped weapon.
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/player/BagData.h"

namespace {
class MainMapPlayer : public EntityLogic {
 public:
  Ref<Node> weaponPoint;
  RECORD(MainMapPlayer, weaponPoint)

  void OnShow(Recyclable*) override {
    AddWeapon();
    EquipChangeEvent.Add(this, [this](EquipType type, int) {
      if (type == EquipType::Weapon) ChangeWeapon();
    });
  }
  void OnHide(bool) override { RemoveWeapon(); }

 private:
  void AddWeapon() {
    const EquipData* item = Bag().GetCurrentWeaponData();
    if (!item) return;
    const std::string& name = item->GetEquipBaseInfo().EquipName;
    const auto& asset = Tables::TbWeaponBaseInfo.Get(name).CustomWeaponPrefab;
    weapon = GameEntities().ShowEntity<BattleEntityWeaponBase>(
        asset.value_or(name), "Default", [this](EntityLogic& shown) { Hold(shown); },
        BattleEntityWeaponInfo::Create(nullptr, item->itemId, name));
  }
  void Hold(EntityLogic& shown) {
    EntityModule::AttachEntity(shown, *this, weaponPoint.Get());
    shown.GetNode().SetLocal({}, {});
  }
  void RemoveWeapon() { GameEntities().HideEntity(std::exchange(weapon, 0)); }  // also one that is still loading
  void ChangeWeapon() {
    RemoveWeapon();
    AddWeapon();
  }
  int weapon = 0;  // serial id of its show
};
REGISTER(Component, MainMapPlayer);
}  // namespace
