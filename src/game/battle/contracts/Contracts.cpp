#include "game/battle/contracts/Contracts.h"

#include <algorithm>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/stage/BattleControl.h"
#include "game/config/AttributeType.h"

REGISTER(Component, ContractBase);
REGISTER(Component, ContractElectric);
REGISTER(Component, ContractColdWind);

// ---- What they share

void ContractBase::CreateWeapon(const std::string& weaponName) {
  EntityTargetable* hero = BattleHero();
  BattleEntityWeaponBase::CreateSkillWeapon<BattleEntitySkillWeapon>(
      weaponName, hero, [contract = Ref<ContractBase>(this)](BattleEntitySkillWeapon& weapon) {
        if (contract) contract->AttachedWeapon = &weapon;
      });
}

void ContractBase::Strike(const EntityTargetable* attacker, const EntityTargetable& target, DamageType type,
                          float dmgRatio) {
  if (!AttachedWeapon) return;
  AttachedWeapon->WeaponDamageType = type;
  AttachedWeapon->attributeHolders[AttributeType::atk] =
      static_cast<float>(attacker ? attacker->GetAttributeInt(AttributeType::atk, 1) : 1);
  AttachedWeapon->attributeHolders[AttributeType::dmgRatio] = dmgRatio;
  AttachedWeapon->GetNode().SetWorldPosition(target.TargetPos());
  AttachedWeapon->AttackBySkill();
}

void ContractBase::ShowStrikeOnDead(const EntityTargetable& target) const {
  if (target.hp > 0 || !AttachedWeapon || !BattleControl::Instance) return;
  auto hit = DamageInfo::Create(nullptr, nullptr);
  hit->Damage = AttachedWeapon->CalculateDmg();
  hit->damageType = AttachedWeapon->WeaponDamageType;
  BattleControl::Instance->ShowOtherFloating(target.TargetPos(), *hit);
}

bool SparedTargets::Has(const EntityTargetable& target) const {
  return std::ranges::any_of(targets, [&](const Spared& s) { return s.id == target.Id() && Time.real < s.until; });
}
void SparedTargets::Add(const EntityTargetable& target, float seconds) {
  std::erase_if(targets, [&](const Spared& s) { return s.id == target.Id() || Time.real >= s.until; });
  targets.push_back({target.Id(), Time.real + seconds});
}

// ---- Cold Wind

void ContractColdWind::OnTargetBeHitted(EntityTargetable* attacker, EntityTargetable& target, int& hitCount) {
  if (!CheckCondition(target) || ++hitCount < maxHitCount) return;
  hitCount = 0;
  CastContract(attacker, target);
  auto hit = DamageInfo::Create(nullptr, &target);
  hit->Attacker = attacker;
  hit->damageType = DamageType::ColdWind;
  target.TakeDamage(std::move(hit));
}

void ContractColdWind::CastContract(EntityTargetable*, EntityTargetable& target) {
  if (target.BuffLogic) target.BuffLogic->AddBuff("Ice", &target);
}

void ContractColdWind::OnHide(bool isShutdown) {
  ContractBase::OnHide(isShutdown);
  spared.Clear();
}

namespace {
// ---- Justice: where thunder triggers, it strikes

class ContractJustice : public ContractBase {
 public:
  float dmgRatio = 0.45f;
  RECORD(ContractJustice, dmgRatio)
  bool CheckCondition(EntityTargetable&) override { return true; }
  void CastContract(EntityTargetable* attacker, EntityTargetable& target) override {
    if (target.Available()) Strike(attacker, target, DamageType::Justice, dmgRatio);
  }
};
REGISTER(Component, ContractJustice);

// ---- Over Load and Over Loading: any hit may strike again

class ContractOverLoad : public ContractBase {
 public:
  float baseProbability = 0.07f;
  float fireThunderBonusProbability = 0.06f;  // more for hits of thunder or fire
  float overloadingBonusProbability = 0.05f;  // more for Over Loading
  float dmgRatio = 1;
  RECORD(ContractOverLoad, baseProbability, fireThunderBonusProbability, overloadingBonusProbability, dmgRatio)

  bool CheckCondition(EntityTargetable& target) override { return Roll(target, 0); }
  bool CheckCondition(EntityTargetable& target, DamageInfo& hit) override {
    const bool hasBonus =
        hit.IsOf(DamageTag::Thunder, DamageType::Thunder) || hit.IsOf(DamageTag::Fire, DamageType::Fire);
    return Roll(target, hasBonus ? fireThunderBonusProbability : 0);
  }
  void CastContract(EntityTargetable* attacker, EntityTargetable& target) override {
    constexpr float activeInterval = 2;  // seconds
    spared.Add(target, activeInterval);
    Strike(attacker, target, IsStronger() ? DamageType::OverLoading : DamageType::OverLoad, dmgRatio);
    ShowStrikeOnDead(target);
  }
  void OnHide(bool isShutdown) override {
    ContractBase::OnHide(isShutdown);
    spared.Clear();
  }

 private:
  bool IsStronger() const { return AssetName() != "OverLoad"; }
  bool Roll(const EntityTargetable& target, float bonus) const {
    if (spared.Has(target)) return false;
    return Util::EngineRandom.Float() < baseProbability + bonus + (IsStronger() ? overloadingBonusProbability : 0);
  }
  SparedTargets spared;
};
REGISTER(Component, ContractOverLoad);

// ---- Pulse and Flow Pulse: hits may knock a target down, which is struck where it lands

class ContractPulse : public ContractBase {
 public:
  float pulseHitDownRatio = 0.03f, flowPulseHitDownRatio = 0.06f;  // chance to throw down
  float dmgRatio = 0.35f;
  RECORD(ContractPulse, pulseHitDownRatio, flowPulseHitDownRatio, dmgRatio)

  bool CheckCondition(EntityTargetable&) override { return true; }
  void CastContract(EntityTargetable* attacker, EntityTargetable& target) override {
    Strike(attacker, target, IsStronger() ? DamageType::FlowPulse : DamageType::Pulse, dmgRatio);
    ShowStrikeOnDead(target);
  }
  void CheckHitDown(EntityTargetable& target, DamageInfo& hit) override {
    constexpr float throwsEverybody = 9999;
    if (target.campType == CampType::Defender || target.actorBaseInfo->IsCantDown) return;
    if (Util::Random.RandomRoll(IsStronger() ? flowPulseHitDownRatio : pulseHitDownRatio)) hit.Impact = throwsEverybody;
  }

 private:
  bool IsStronger() const { return AssetName() != "Pulse"; }
};
REGISTER(Component, ContractPulse);
}  // namespace
