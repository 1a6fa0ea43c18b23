#include "game/battle/weapons/BattleEntityWeaponBase.h"

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"
#include "game/player/BagData.h"

// ---- What actors ask of their weapons

namespace {
const bool areSet[] = {CreateWeapon.Set([](const std::string& name, EntityTargetable& owner) {
                         BattleEntityWeaponBase::CreateWeapon(name, owner);
                       }),
                       CancelWeaponAttack.Set([](BattleEntityWeaponBase& weapon) { weapon.CancelAttack(); }),
                       AddWeaponAction.Set([](BattleEntityWeaponBase& weapon, const std::string& affix) {
                         weapon.AddWeaponAction(affix);
                       }),
                       WeaponChargeRatio.Set([](BattleEntityWeaponBase& weapon) { return weapon.ChargeRatio(); })};
}  // namespace

void BattleEntityWeaponBase::CreateWeapon(int weaponId, const std::string& weaponName, EntityTargetable& owner) {
  const BaseEquipData* item = Bag().GetBaseEquipData(weaponId);
  const std::string name = weaponId == -1 ? weaponName : item ? item->GetEquipBaseInfo().EquipName : "";
  if (name.empty()) return Log::Error("weaponName is null");
  const Config::WeaponBaseInfo& row = Tables::TbWeaponBaseInfo.Get(name);
  ShowEquipment<BattleEntityWeaponBase>(row.CustomWeaponPrefab.value_or(name), &owner, weaponId, name,
                                        [](BattleEntityWeaponBase& weapon) { weapon.actor->AttachedWeapon = &weapon; });
}
void BattleEntityWeaponBase::CreateWeapon(const std::string& weaponName, EntityTargetable& owner) {
  CreateWeapon(-1, weaponName, owner);
}
void BattleEntityWeaponBase::CreateWeaponById(int weaponId, EntityTargetable& owner) {
  CreateWeapon(weaponId, "", owner);
}
void BattleEntityWeaponBase::CreateWeaponByRefId(int refItemId, EntityTargetable& owner) {
  const auto& name = Tables::TbItemBaseInfo.Get(refItemId).EquipName;
  if (!name) return Log::Error("CreateWeaponByRefId: weaponName empty for ref {}", refItemId);
  CreateWeapon(*name, owner);
}

// ---- Being shown

void BattleEntityWeaponBase::InitLogicTag() { logicTag.AddMainTag(MainEntityTypeTag::Weapon); }

void BattleEntityWeaponBase::OnInit(Recyclable* userData) {
  BattleEntityEquipBase::OnInit(userData);
  for (IWeaponAdapter* adapter : GetNode().GetAllInChildren<IWeaponAdapter>(false)) {
    WeaponAdapters.push_back(adapter);
    adapter->AttackEnd();
  }
}

void BattleEntityWeaponBase::OnShow(Recyclable* userData) {
  BattleEntityEquipBase::OnShow(userData);
  weaponBaseInfo = &Tables::TbWeaponBaseInfo.Get(equipName);
  typeInfo = Tables::TbWeaponBaseTypeInfo.GetOrDefault(weaponBaseInfo->WeaponSubType);
  nextFireTime = 0;
  specialActionCount = 0;
}

void BattleEntityWeaponBase::OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) {
  BattleEntityEquipBase::OnAttachTo(parent, at, userData);
  if (!actor) return;
  NextWeaponAction();
  CalculateActionInfo();
  actor->SetAttackRadius(finalAttackRadius);
  actor->OnPropertyChanged.Add(this, [this](AttributeType type) {
    if (type != AttributeType::atkRadius || !actor) return;
    finalAttackRadius = Attribute(AttributeType::atkRadius);
    actor->SetAttackRadius(finalAttackRadius);
  });
}

void BattleEntityWeaponBase::OnHide(bool isShutdown) {
  OnBulletDisable.Clear();
  CancelAttack();
  ChargeFinish();
  WeaponDamageType = DamageType::None;
  BattleEntityEquipBase::OnHide(isShutdown);
}

void BattleEntityWeaponBase::OnUpdate(float, float) {
  if (BattleStatus() == BattleStatusType::None || Time.delta == 0 || !actor || actor->IsDead) return;
  if (Visible() && (!actor->stateInfo || !Holds(actor->stateInfo->CurrentControlType))) CheckAttack();
  if (isCharging && (IsAttacking || ChargeRatio() >= 1)) ChargeFinish();
}

// ---- What it adds to its owner

Task<> BattleEntityWeaponBase::AddEquipAttribute() {
  co_await BattleEntityEquipBase::AddEquipAttribute();
  const BaseEquipData* item = GetItem();
  AddToOwner(AttributeType::atk, static_cast<float>(item ? item->GetMainPropertyValue() : weaponBaseInfo->Atk));
  if (!typeInfo) co_return;
  for (const std::string& name : typeInfo->FixedAffix) {
    AddAffix(name);
    co_await NextFrame();
  }
}

void BattleEntityWeaponBase::SetBase(AttributeType type, float value) {
  actor->stateInfo->AttributeHolder->AddAttribute(type, AlgorithmType::initial, value, AssetName());
}
int BattleEntityWeaponBase::AttributeInt(AttributeType type) const {
  return actor->stateInfo ? actor->stateInfo->AttributeHolder->GetAttValue(type) : 0;
}

// ---- Attacks

bool BattleEntityWeaponBase::IsBattleOn() const { return BattleStatus() == BattleStatusType::InBattle; }

void BattleEntityWeaponBase::BeginAttack() {
  Attack(actor->currentTarget);
  nextFireTime = Time.game + realCoolDownTime;
}
void BattleEntityWeaponBase::AttackBySkill() {
  if (actor) Attack(actor->currentTarget);
}

void BattleEntityWeaponBase::AttackStart() {
  ChargeFinish();
  NextWeaponAction();
  CalculateActionInfo();
  IsAttacking = true;
  for (const Ref<IWeaponAdapter>& adapter : WeaponAdapters)
    if (adapter) adapter->AttackStart();
  OnWeaponStartAttack.Send(this);
  if (actor && actor->AttachedWeapon == this && actor->stateInfo) actor->stateInfo->Combat();
}

void BattleEntityWeaponBase::AttackEnd() {
  IsAttacking = false;
  for (const Ref<IWeaponAdapter>& adapter : WeaponAdapters)
    if (adapter) adapter->AttackEnd();
  if (actor && actor->AttachedWeapon == this && actor->stateInfo) actor->stateInfo->Combat();
  StartCharge();
}

void BattleEntityWeaponBase::CancelAttack() {
  attackCancel.Cancel();
  if (IsAttacking) AttackEnd();
}

void BattleEntityWeaponBase::AddSpecialActionCount(int limit, float dmgRatioAdd) {
  if (specialActionCount >= limit) return;
  specialActionCount++;
  specialActionDmgRatio = dmgRatioAdd;
}

// ---- The glow between two attacks, of weapons that have one

float BattleEntityWeaponBase::ChargeRatio() const {
  if (IsAttacking) return 0;
  if (finalCoolDown <= 0) return 1;
  return (finalCoolDown - static_cast<float>(nextFireTime - Time.game)) / finalCoolDown;
}

void BattleEntityWeaponBase::StartCharge() {
  bool hasGlow = typeInfo && !typeInfo->ChargeFx.empty() && !typeInfo->ChargeReadyFx.empty();
  if (!hasGlow || isCharging || !actor || !actor->Available()) return;
  isCharging = true;
  chargingEntityId = EntityParticleLoop::CreateParticleAndAttach(typeInfo->ChargeFx, {}, 1, *this);
}

void BattleEntityWeaponBase::ChargeFinish() {
  if (!std::exchange(isCharging, false)) return;
  EntityParticleLoop::HideParticle(std::exchange(chargingEntityId, 0));
  if (actor && actor->Available() && !actor->IsDead)
    EntityParticleOnce::CreateParticle(typeInfo->ChargeReadyFx, GetNode().WorldPosition(), {}, 1, actor.Get());
}

// ---- Hits

int BattleEntityWeaponBase::CalculateDmg() const {
  if (!actor) return 0;
  return RoundHalfEven(static_cast<float>(AttributeInt(AttributeType::atk)) * Attribute(AttributeType::dmgRatio));
}
int BattleEntityWeaponBase::CalculateCritDmg() const {
  if (!actor) return 0;
  return RoundHalfEven((1 + Attribute(AttributeType::critDmgRatio)) * static_cast<float>(CalculateDmg()));
}
float BattleEntityWeaponBase::CalculateCriticRate() const { return actor ? Attribute(AttributeType::critRate) : 0; }
bool BattleEntityWeaponBase::CheckCritic() const { return Util::Random.RandomRoll(CalculateCriticRate()); }
