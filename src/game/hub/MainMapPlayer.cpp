#include "game/hub/MainMapPlayer.h"

#include "game/common/GameEvents.h"
#include "game/config/Actor.h"
#include "game/config/AttributeType.h"
#include "game/hub/MainMapDisplayEquipment.h"
#include "game/player/BagData.h"

REGISTER(Component, MainMapPlayer);

void MainMapPlayer::OnShow(Recyclable*) {
  attributeHolder = EntityAttributeHolder::Create();
  InitProperty();
  AddWeapon();
  EquipChangeEvent.Add(this, [this](EquipType type, int) {
    if (type == EquipType::Weapon) ChangeWeapon();
  });
}
void MainMapPlayer::OnHide(bool) {
  RemoveWeapon();
  attributeHolder = nullptr;
}

void MainMapPlayer::InitProperty() {
  const Config::ActorBaseInfo& row = Tables::TbActorBaseInfo.Get("TestPlayer");
  const std::pair<AttributeType, float> initial[] = {
      {AttributeType::moveSpeed, row.MoveSpeed},         {AttributeType::hp, static_cast<float>(row.Hp)},
      {AttributeType::atk, static_cast<float>(row.Atk)}, {AttributeType::critRate, row.CritRate},
      {AttributeType::critDmgRatio, row.CritDmgRatio},   {AttributeType::defense, 0.f}};
  for (const auto& [type, value] : initial)
    attributeHolder->AddAttribute(type, AlgorithmType::initial, value, AssetName());
}

Task<> MainMapPlayer::AddWeapon() {
  const EquipData* item = Bag().GetCurrentWeaponData();
  if (!item) co_return;
  weapon = MainMapDisplayEquipment::CreateWeapon(item->itemId, *this);
  co_await Until([this] { return !GameEntities().IsComing(weapon); });
}
Task<> MainMapPlayer::RemoveWeapon() {
  MainMapDisplayEquipment::RemoveEquip(std::exchange(weapon, 0));
  co_return;
}
Task<> MainMapPlayer::ChangeWeapon() {
  co_await RemoveWeapon();
  co_await AddWeapon();
}
