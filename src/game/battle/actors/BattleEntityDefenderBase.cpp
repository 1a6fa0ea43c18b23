#include "game/battle/actors/BattleEntityDefenderBase.h"

#include "engine/Node.h"
#include "engine/visual/Model.h"
#include "game/battle/entity/BattleEntityBuildingInfo.h"
#include "game/battle/equipment/BattleEntityEquipBase.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameConstant.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "game/config/StageType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/TowerUpgradeData.h"

REGISTER(Component, BattleEntityDefenderBase);
REGISTER(Component, BattleEntityBuildingBase);
REGISTER(Component, BattleEntityBuildingBaseCamp);
REGISTER(Component, BattleEntityBuildingTower);
REGISTER(Component, BattleEntitySummonBase);

namespace {
bool IsTowerMode() { return BattleControl::Instance && BattleControl::Instance->CurStageType == StageType::Tower; }
void Break(TaskConditionType task) { Progress().RecordNoActionTaken(task); }
}  // namespace

// ---- All defenders

void BattleEntityDefenderBase::InitLogicTag() {
  EntityTargetable::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::Defender);
}

void BattleEntityDefenderBase::OnShow(Recyclable* userData) {
  EntityTargetable::OnShow(userData);
  if (!entityPlaceHolder) return;
  placeHolderType = entityPlaceHolder->placeHolderType;
  GetNode().SetWorldPosition(entityPlaceHolder->GetNode().WorldPosition());
  GetNode().SetWorldRotation(entityPlaceHolder->GetNode().WorldRotation());
  PropertyChangeByPlaceHolder.Add<&BattleEntityDefenderBase::OnPlaceHolderPropertyChange>(this);
}

void BattleEntityDefenderBase::OnHide(bool isShutdown) {
  if (IsDead && entityPlaceHolder && !isShutdown) entityPlaceHolder->BuildingBreak(IsTowerMode());
  EntityTargetable::OnHide(isShutdown);
  entityPlaceHolder = nullptr;
}

// Lost health stays lost.
void BattleEntityDefenderBase::OnPlaceHolderPropertyChange(BattleEntityPlaceHolder* slot) {
  if (slot != entityPlaceHolder.Get() || !stateInfo) return;
  stateInfo->AttributeHolder->AddAttribute(AttributeType::hp, AlgorithmType::initial,
                                           static_cast<float>(actorBaseInfo->Hp), ActorName);
  Grow();
}

void BattleEntityDefenderBase::BattleWaveEnd() {
  EntityTargetable::BattleWaveEnd();
  if (!IsTowerMode()) HpAddRatio(1);
}
void BattleEntityDefenderBase::SetAttackRadius(float atkRadius) {
  EntityTargetable::SetAttackRadius(atkRadius);
  SetSightRadius(atkRadius);
}

// ---- Buildings

void BattleEntityBuildingBase::InitLogicTag() {
  BattleEntityDefenderBase::InitLogicTag();
  logicTag.AddMainTag(MainEntityTypeTag::Building);
}

void BattleEntityBuildingBase::Add(AttributeType type, AlgorithmType algorithm, float value, const char* source,
                                   std::vector<Pooled<AttributeModifierInfo>>& to) {
  to.push_back(AttributeModifierInfo::Create(type, algorithm, value, source + std::to_string(Id())));
  stateInfo->AttributeHolder->AddByModifier(*to.back());
}
void BattleEntityBuildingBase::Withdraw(std::vector<Pooled<AttributeModifierInfo>>& from) {
  for (const auto& modifier : from)
    if (stateInfo) stateInfo->AttributeHolder->RemoveByModifier(*modifier);
  from.clear();
}

void BattleEntityBuildingBase::InitProperty() {
  BattleEntityDefenderBase::InitProperty();
  if (Unlocks().IsUseUnlock("towerUpgradeSystem") && !Run().IsActivity()) AddTowerUpgrade();
}
void BattleEntityBuildingBase::AddTowerUpgrade() {
  const TowerUpgradeData& upgrade = TowerUpgrades();
  const Config::WeaponBaseInfo* weapon =
      actorBaseInfo->DefaultWeapon ? Tables::TbWeaponBaseInfo.GetOrDefault(*actorBaseInfo->DefaultWeapon) : nullptr;
  const auto hpBase = static_cast<float>(actorBaseInfo->Hp);
  const auto atkBase = static_cast<float>(weapon ? weapon->Atk : actorBaseInfo->Atk);
  Add(AttributeType::hp, AlgorithmType::plus, upgrade.GetAttrTimesValue(AttributeType::hp) * hpBase,
      "towerUpgradeSystem", upgrades);
  Add(AttributeType::atk, AlgorithmType::plus, upgrade.GetAttrTimesValue(AttributeType::atk) * atkBase,
      "towerUpgradeSystem", upgrades);
}

void BattleEntityBuildingBase::OnShow(Recyclable* userData) {
  BattleEntityDefenderBase::OnShow(userData);
  OnHeroDeadEvent.Add<&BattleEntityBuildingBase::OnHeroDead>(this);
  OnHeroRebornEvent.Add<&BattleEntityBuildingBase::OnHeroReborn>(this);
}
void BattleEntityBuildingBase::OnHide(bool isShutdown) {
  Withdraw(unmanned);
  Withdraw(upgrades);
  BattleEntityDefenderBase::OnHide(isShutdown);
}

void BattleEntityBuildingBase::OnHeroDead() {
  if (defenderType == DefenderType::Trap || !stateInfo) return;
  for (const Config::AffixBean* affix : Run().UnmannedAffixBeanList)
    Add(affix->AttributeType, affix->Algorithm, affix->AttrValue, "Unmanned", unmanned);
}
void BattleEntityBuildingBase::OnHeroReborn() { Withdraw(unmanned); }

void BattleEntityBuildingBase::HurtColorAni() {
  BattleEntityDefenderBase::HurtColorAni();
  if (auto* animator = modelTrans ? modelTrans->Get<Animator>() : nullptr) animator->SetTrigger("Hurt");
}
void BattleEntityBuildingBase::Dead() {
  Break(TaskConditionType::NoBuildBreak);
  OnBuildingBreakEvent.Send(entityPlaceHolder.Get());
  BattleEntityDefenderBase::Dead();
}

void BattleEntityBuildingBaseCamp::InitLogicTag() {
  BattleEntityBuildingBase::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::Base);
}
void BattleEntityBuildingBaseCamp::Dead() {
  BattleEntityBuildingBase::Dead();
  if (BattleControl::Instance) BattleControl::Instance->BattleLose();
}

// The weapon that attacks comes from AddWeapon. This one is decoration.
void BattleEntityBuildingTower::OnShow(Recyclable* userData) {
  BattleEntityBuildingBase::OnShow(userData);
  GameEntities().ShowEntity<EntityLogic>("TestWeapon", GameConstant::EntityGroup::Default,
                                         [tower = Ref(this)](EntityLogic& shown) {
                                           tower ? AttachToHand(shown, *tower) : GameEntities().HideEntity(&shown);
                                         });
}
void BattleEntityBuildingTower::OnAttached(EntityLogic& child, Node& at, Referable* userData) {
  BattleEntityBuildingBase::OnAttached(child, at, userData);
  if (!dynamic_cast<BattleEntityEquipBase*>(&child)) return;
  if (const Model* figure = child.GetNode().GetInChildren<Model>())
    figure->GetNode().SetScale({weaponSize, weaponSize, weaponSize});
}
void BattleEntityBuildingTower::Grow() {
  ShowEffectOnce("fx_once_levelup", FootPos(), this);
  Animator::PlayOn(modelTrans.Get(), "Grow");
  if (AttachedWeapon) Animator::PlayOn(&AttachedWeapon->GetNode(), "Grow");
}
void BattleEntityBuildingTower::InitLogicTag() {
  BattleEntityBuildingBase::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::Tower);
}
void BattleEntityBuildingTower::Dead() {
  Break(TaskConditionType::NoTowerBreak);
  BattleEntityBuildingBase::Dead();
}

// ---- Summons

void BattleEntitySummonBase::InitLogicTag() {
  WalkingActor::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::Defender);
}
void BattleEntitySummonBase::InitProperty() {
  WalkingActor::InitProperty();
  const EntityTargetable* hero = BattleHero();
  if (!hero) return;
  for (AttributeType type : {AttributeType::atk, AttributeType::hp})
    stateInfo->AttributeHolder->AddAttribute(type, AlgorithmType::initial, hero->GetAttribute(type), AssetName());
}
void BattleEntitySummonBase::SetAttackRadius(float atkRadius) {
  WalkingActor::SetAttackRadius(atkRadius);
  SetSightRadius(GetAttribute(AttributeType::sightRadius));
}
