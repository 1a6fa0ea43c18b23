#include "game/hub/InMainMapPlayer.h"

#include "engine/animation/Animator.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/AddAffixInfo.h"
#include "game/common/GameEvents.h"
#include "game/config/Growth.h"
#include "game/player/GameData.h"

REGISTER(Component, InMainMapPlayer);

void InMainMapPlayer::OnShow(Recyclable* userData) {
  EntityTargetable::OnShow(userData);
  isShowBoat = false;
  if (boatGo) boatGo->SetActive(false);
  talentAffixes.clear();
  if (auto* animator = GetNode().Get<PlayerAnimator>())
    animator->ActorAnimator = modelTrans ? modelTrans->Get<Animator>() : nullptr;
  SetMoveSpeed();
  LoadTalentAffix();
  ::OnTalentRefresh.Add<&InMainMapPlayer::OnTalentRefresh>(this);
}

void InMainMapPlayer::OnUpdate(float elapsed, float realElapsed) {
  EntityTargetable::OnUpdate(elapsed, realElapsed);
  bool isMoving = Movement() && Movement()->IsMoving();
  stateInfo->SetIsMove(isMoving);
  auto* animator = GetNode().Get<PlayerAnimator>();
  if (animator && isMoving) animator->Move();
  if (animator && !isMoving) animator->Idle();
}

// ---- Walking

IActorMovement* InMainMapPlayer::Movement() const { return GetNode().Get<CharacterControllerMovement>(); }

void InMainMapPlayer::SetMoveSpeed() {
  constexpr float WithoutRow = 5;
  const auto* row = Tables::TbActorBaseInfo.GetOrDefault("TestPlayer");
  if (Movement()) Movement()->SetSpeed(row ? row->MoveSpeed : WithoutRow);
}

void InMainMapPlayer::SetPosition(Vec3 position) {
  if (Movement()) Movement()->SetPosition(position);
}

void InMainMapPlayer::ShowBoat() {
  if (isShowBoat || GameData::Instance().unlockData.GetFeatureState("mapBoatSystem") != FeatureState::Available) return;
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
  for (int id : GameData::Instance().talentData.boughtTalentList) {
    const auto* talent = Tables::TbTalentBaseInfo.GetOrDefault(id);
    if (!talent || talent->TalentType != TalentType::Attribute || !talent->AffixResName) continue;
    talentAffixes.push_back({*talent->AffixResName, std::to_string(id) + *talent->AffixResName});
    const TalentAffix& affix = talentAffixes.back();
    stateInfo->AddAffix(AddAffixInfo::Create(affix.name, AffixFrom::Talent, affix.source));
  }
}

void InMainMapPlayer::ClearTalent() {
  for (const TalentAffix& affix : std::exchange(talentAffixes, {}))
    stateInfo->RemoveAffix(AddAffixInfo::Create(affix.name, AffixFrom::Talent, affix.source));
}

void InMainMapPlayer::OnTalentRefresh() {
  ClearTalent();
  LoadTalentAffix();
}
