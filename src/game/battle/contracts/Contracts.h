#pragma once
// The entity of a contract that was taken: its numbers and effects. It strikes through a weapon of its own in the
// hero's hand. One class may serve a contract and its stronger version; the name of the template tells them apart.
// Intervals are real time.
#include "game/battle/contracts/ContractController.h"
#include "game/battle/weapons/SkillWeapon.h"

class ContractBase : public EntityLogic, public IContract {
 public:
  Ref<BattleEntitySkillWeapon> AttachedWeapon;
  void CreateWeapon(const std::string& weaponName);

  bool CheckCondition(EntityTargetable&) override { return false; }
  bool CheckCondition(EntityTargetable& target, DamageInfo&) override { return CheckCondition(target); }
  void CastContract(EntityTargetable*, EntityTargetable&) override {}

 protected:
  // At the position of the target.
  void Strike(const EntityTargetable* attacker, const EntityTargetable& target, DamageType type, float dmgRatio);
  // Dead targets take no damage, but the player still sees the number.
  void ShowStrikeOnDead(const EntityTargetable& target) const;
};

// Targets that a contract spares for a while.
class SparedTargets {
 public:
  bool Has(const EntityTargetable& target) const;
  void Add(const EntityTargetable& target, float seconds);
  void Clear() { targets.clear(); }

 private:
  struct Spared {
    int id;
    double until;  // real time
  };
  std::vector<Spared> targets;
};

class ContractElectric : public ContractBase {
 public:
  float thunderDamagePercent = 1.3f;  // times the damage of thunder
  float paralysisRatePercent = 1.3f;  // times the chance of the debuff
  RECORD(ContractElectric, thunderDamagePercent, paralysisRatePercent)
  bool CheckCondition(EntityTargetable&) override { return true; }
  float ThunderDamagePercent() const override { return thunderDamagePercent; }
};

// Freezes wet targets.
class ContractColdWind : public ContractBase {
 public:
  float activeInterval = 2;  // seconds of immunity after ice
  int maxHitCount = 5;       // hits on a wet target until it freezes
  RECORD(ContractColdWind, activeInterval, maxHitCount)

  bool CheckCondition(EntityTargetable& target) override { return target.Available() && !spared.Has(target); }
  void CastContract(EntityTargetable* attacker, EntityTargetable& target) override;
  // `hitCount` is kept by the target's water buff.
  void OnTargetBeHitted(EntityTargetable* attacker, EntityTargetable& target, int& hitCount);
  void OnIceBuffRemove(const EntityTargetable& target) { spared.Add(target, activeInterval); }
  void OnHide(bool isShutdown) override;

 private:
  SparedTargets spared;
};

inline bool IsContractActive(ContractType type) {
  return IContractController::Current && IContractController::Current->IsContractActive(type);
}
// Null when the contract is not in force, or its entity is not shown yet.
template <class T = IContract>
T* ActiveContract(ContractType type) {
  return IsContractActive(type) ? dynamic_cast<T*>(IContractController::Current->GetContract(type)) : nullptr;
}
