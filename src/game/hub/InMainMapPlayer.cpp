#include "game/hub/InMainMapPlayer.h"

#include "engine/animation/Animator.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/equipment/BattleEntityEquipBase.h"
#include "game/common/GameEvents.h"
#include "game/config/Growth.h"
#include "game/player/BagData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/TalentData.h"

REGISTER(Component, InMainMapPlayer);

void InMainMapPlayer::OnShow(Recyclable* userData) {
  talentAffixes.clear();
  isShowBoat = false;
  if (boatGo) boatGo->SetActive(false);
  TestPlayer::OnShow(userData);
  EquipChangeEvent.Add(this, [this](EquipType type, int) { changedEquipment.insert(type); });
  ::OnTalentRefresh.Add<&InMainMapPlayer::OnTalentRefresh>(this);
}

void InMainMapPlayer::OnUpdate(float elapsed, float realElapsed) {
  TestPlayer::OnUpdate(elapsed, realElapsed);
  if (changedEquipment.empty()) return;
  for (EquipType type : std::exchange(changedEquipment, {})) {
    TakeOff(type);
    Wear(type, Bag().EquippedItems.Get(type));
  }
  LoadSuits();
}

// ---- Equipment. It is exchanged once an update, however much has changed: requested pieces have arrived by the next
// one, so none is worn twice.

void InMainMapPlayer::AddWeapon() {
  changedEquipment = {EquipType::Weapon, EquipType::Ring, EquipType::Necklace, EquipType::Pet};
}

void InMainMapPlayer::TakeOff(EquipType type) {
  for (const Ref<BattleEntityEquipBase>& worn : std::vector(AttachedEquip)) {
    const BaseEquipData* item = worn ? worn->GetItem() : nullptr;
    if (!item || item->GetItemBaseTypeInfo().EquipType == type) HideWithLoader(worn.Get());
  }
}

// ---- Walking

void InMainMapPlayer::SetMoveSpeed() {
  constexpr float WithoutRow = 5;
  const auto* row = Tables::TbActorBaseInfo.GetOrDefault("TestPlayer");
  if (Movement()) Movement()->SetSpeed(row ? row->MoveSpeed : WithoutRow);
}

void InMainMapPlayer::SetPosition(Vec3 position) {
  if (Movement()) Movement()->SetPosition(position);
}

void InMainMapPlayer::ShowBoat() {
  if (isShowBoat || Unlocks().GetFeatureState("mapBoatSystem") != FeatureState::Available) return;
  isShowBoat = true;
  if (Movement()) Movement()->IsMounted = true;
  if (boatGo) boatGo->SetActive(true);
  Animator::PlayOn(deck.Get(), "Sea");
}

void InMainMapPlayer::HideBoat() {
  if (!isShowBoat) return;
  isShowBoat = false;
  if (Movement()) Movement()->IsMounted = false;
  if (boatGo) boatGo->SetActive(false);
  Animator::PlayOn(deck.Get(), "Land");
}

// ---- Talents: those that raise attributes

Task<> InMainMapPlayer::LoadTalentAffix() {
  int refresh = ++talentRefreshes;
  co_await NextFrame();
  if (refresh != talentRefreshes) co_return;
  for (int id : Talents().boughtTalentList) {
    const auto* talent = Tables::TbTalentBaseInfo.GetOrDefault(id);
    if (!talent || talent->TalentType != TalentType::Attribute || !talent->AffixResName) continue;
    talentAffixes.push_back({*talent->AffixResName, std::to_string(id) + *talent->AffixResName});
    AddAffix(talentAffixes.back().name, AffixFrom::Talent, talentAffixes.back().source);
  }
}

void InMainMapPlayer::ClearTalent() {
  for (const TalentAffix& affix : std::exchange(talentAffixes, {}))
    RemoveAffix(affix.name, AffixFrom::Talent, affix.source);
}

void InMainMapPlayer::OnTalentRefresh() {
  ClearTalent();
  LoadTalentAffix();
}
