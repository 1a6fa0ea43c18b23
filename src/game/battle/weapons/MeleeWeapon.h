#pragma once
// Hurts every opponent that its blade touches in a swing. The blade is a collider that the swing's animation switches
// on, so that opponents already in it are hit too.
#include "game/battle/weapons/BattleEntityWeaponBase.h"

class BattleEntityMeleeWeaponBase : public BattleEntityWeaponBase {
 public:
  Ref<Node> attackEffectRoot;  // where the effect of a swing is shown
  RECORD_OF(BattleEntityMeleeWeaponBase, BattleEntityWeaponBase, attackEffectRoot)

  void AddWeaponAction(const std::string& actionAffix) override;
  void PlayAttackSfx();

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  void AnimationEvent(std::string_view name, std::string_view text) override;
  void Touch(const Collider& body);  // a body has entered the blade

 protected:
  void CheckAttack() override;
  Task<> Attack(Ref<EntityTargetable> target) override;
  void AttackEnd() override;
  void NextWeaponAction() override;
  bool AngleCheck() override;
  virtual bool CanHit(const EntityTargetable& target) const;
  virtual void FillHit(DamageInfo& hit, Vec3 at) const;

  const Config::MeleeActionInfo* meleeActionInfo = nullptr;
  WeightedList<const Config::MeleeActionData*> weightedDataList;
  const Config::MeleeActionData* currentMeleeActionData = nullptr;
  float finalAttackTime = 0;  // seconds of a swing

 private:
  bool isLockRotation = false;  // the blade keeps its direction while the owner turns
  Quat saveLocalRotation, saveLockRotation;
};

// The part that cuts: stands beside the collider, on the weapon's node or below it.
class WeaponBlade : public Component {
 public:
  void TriggerEntered(Collider& body) override;
};

// Takes the share "dmgByHpRatio" of its target's full health, and needs no owner: its skill moves it to where it should
// strike.
class BattleEntityEnemyMeleeWeaponBase : public BattleEntityMeleeWeaponBase {
 public:
  void AttackBySkill() override;

 protected:
  void NextWeaponAction() override;
  bool AngleCheck() override { return true; }
  bool CanHit(const EntityTargetable& target) const override;
  void FillHit(DamageInfo& hit, Vec3 at) const override;
};
