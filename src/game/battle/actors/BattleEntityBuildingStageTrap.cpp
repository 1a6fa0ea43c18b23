#include "game/battle/actors/BattleEntityBuildingStageTrap.h"

#include "engine/Node.h"
#include "framework/Windows.h"
#include "game/battle/actors/TestPlayer.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"

REGISTER(Component, BattleEntityBuildingStageTrap);

namespace {
constexpr char TriggerWindow[] = "UITrapTrigger";
const bool tellsCharge = StageTrapChargeOf.Set([](EntityTargetable& actor) -> StageTrapCharge {
  const auto* trap = dynamic_cast<BattleEntityBuildingStageTrap*>(&actor);
  if (!trap) return {};
  return {trap->LeftTriggerTime(), trap->RealTriggerTime(), trap->IsTrapActive || trap->IsTrapTriggerActive};
});
}  // namespace

float BattleEntityBuildingStageTrap::RealTriggerTime() const {
  return triggerTime * (1 - Run().StageTrapCoolDownReduce);
}

void BattleEntityBuildingStageTrap::OnShow(Recyclable* userData) {
  BattleEntityBuildingBase::OnShow(userData);
  IsTrapActive = false;
  currentTriggerTime = 0;
  SetEnableState(false);
  EntityStageTrapTimeBar::CreateTimeBar(*this, 3, [this](EntityStageTrapTimeBar& bar) { _timeBar = &bar; });
  Windows::Show(TriggerWindow, this);
}
void BattleEntityBuildingStageTrap::OnHide(bool isShutdown) {
  if (IsTrapActive && IsControlPlayer) TakeView(false);
  if (_modifierInfo && stateInfo) stateInfo->AttributeHolder->RemoveByModifier(*_modifierInfo);
  _modifierInfo = nullptr;
  EntityStageTrapTimeBar::HideTimeBar(_timeBar.Get());
  Windows::Close(TriggerWindow);
  BattleEntityBuildingBase::OnHide(isShutdown);
}

void BattleEntityBuildingStageTrap::SetEnableState(bool enable) {
  IsTrapTriggerActive = enable;
  if (triggerStateModelGo) triggerStateModelGo->SetActive(enable);
}

void BattleEntityBuildingStageTrap::OnUpdate(float elapsed, float realElapsed) {
  BattleEntityBuildingBase::OnUpdate(elapsed, realElapsed);
  if (BattleStatus() == BattleStatusType::None) return;
  if (BattleStatus() == BattleStatusType::Prepare) {
    if (IsTrapTriggerActive) SetEnableState(false);
    if (IsTrapActive && AttachedWeapon) AttachedWeapon->CancelAttack();
  } else if (!IsTrapActive) {
    currentTriggerTime += elapsed;
    if (!IsTrapTriggerActive && RealTriggerTime() < currentTriggerTime) SetEnableState(true);
  }
}

void BattleEntityBuildingStageTrap::ActiveTrap() {
  if (!IsTrapTriggerActive || !AttachedWeapon) return;
  SetEnableState(false);
  TriggerTrap();
}

Task<> BattleEntityBuildingStageTrap::TriggerTrap() {
  currentTriggerTime = 0;
  Progress().RecordNoActionTaken(TaskConditionType::NoStageTrap);
  StrengthenShot();
  IsTrapActive = true;
  AttachedWeapon->AttackBySkill();
  if (IsControlPlayer) TakeView(true);
  co_await Until([this] { return !AttachedWeapon || !AttachedWeapon->IsAttacking; });
  IsTrapActive = false;
  if (IsControlPlayer) TakeView(false);
  OnStageTrapUseEndEvent.Send();
}

void BattleEntityBuildingStageTrap::StrengthenShot() {
  ::EntityAttributeHolder& attributes = *stateInfo->AttributeHolder;
  if (_modifierInfo) attributes.RemoveByModifier(*_modifierInfo);
  _modifierInfo = nullptr;
  const float times = Run().StageTrapAtkTimes;
  if (times == 0) return;
  _modifierInfo = AttributeModifierInfo::Create(AttributeType::atk, AlgorithmType::times, times,
                                                "StageTrapAtkTimes" + std::to_string(Id()));
  attributes.AddByModifier(*_modifierInfo);
}

void BattleEntityBuildingStageTrap::TakeView(bool isTaken) {
  Node* camera = AttachedWeapon ? AttachedWeapon->weaponCamera.Get() : nullptr;
  if (camera) camera->SetActive(isTaken);
  auto* hero = BattleControl::Instance ? dynamic_cast<TestPlayer*>(BattleControl::Instance->playerHero.Get()) : nullptr;
  if (!hero) return;
  hero->SetVisible(!isTaken);
  if (hero->hpBar) hero->hpBar->SetVisible(!isTaken);
  hero->SetAudioListenerFollower(isTaken ? camera : nullptr);
}
