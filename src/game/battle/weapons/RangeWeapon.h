#pragma once
// Fires bullets. An action tells which, how many, from which muzzles and how they fly. The weapon's root turns to the
// owner's target, and an attack begins when it looks there.
#include "engine/animation/Curve.h"
#include "game/battle/weapons/BattleEntityBulletInfo.h"

class BattleEntityRangeWeaponBase : public BattleEntityWeaponBase {
 public:
  // Set in the template
  Ref<Node> weaponRootTrans;                              // turns to the target
  Ref<Node> muzzleTrans;                                  // where bullets leave, along its z axis
  Curve trackingStrengthCurve{{{0, 0, {}}, {1, 1, {}}}};  // of actions with tracking of their own
  RECORD_OF(BattleEntityRangeWeaponBase, BattleEntityWeaponBase, weaponRootTrans, muzzleTrans, trackingStrengthCurve)

  static constexpr int MaxBulletsPerAttack = 1000;
  void SetCustomBullet(const std::string& bulletName) { customBullet = bulletName; }  // replaces those of its actions
  void AddWeaponAction(const std::string& actionAffix) override;

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnAttachTo(EntityLogic& parent, Node& at, Referable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;

 protected:
  void CheckAttack() override;
  Task<> Attack(Ref<EntityTargetable> target) override;
  void AttackEnd() override;
  void NextWeaponAction() override;
  void CalculateActionInfo() override;
  bool AngleCheck() override;
  virtual bool SetsAttackRadius() const { return true; }

  // ---- Firing
  virtual Task<> AttackAsync(Ref<EntityTargetable> target);
  // Times the shots of one attack, as its action says. `fire` gets the number of the shot and a muzzle, chosen in this
  // order; a shot from all muzzles calls it for each.
  Task<> FireShots(int count, LoopType order, std::function<void(int index, int muzzleIndex)> fire);
  void CreateOneBullet(int index, int muzzleIndex, EntityTargetable* target);
  virtual Vec3 FireSoundPlace(Vec3 muzzle) const { return muzzle; }
  Vec3 CalculateMuzzleOffset(int muzzleIndex) const;
  Quat SpreadOf(int index) const;

  // ---- Aiming
  void RotateToTarget(float elapseSeconds);
  void Aim(const EntityTargetable* target);  // works out launchDir
  // The launch velocity to hit it; none when there is no visible target.
  std::optional<Vec3> CalculateLaunchAngle(const EntityTargetable* target) const;
  float CalculateMinimumRequiredSpeed(float horizontalDistance, float verticalDistance) const;

  const Config::RangeActionInfo* rangeWeaponInfo = nullptr;
  WeightedList<const Config::RangeActionData*> weightedDataList;
  const Config::RangeActionData* curActionData = nullptr;
  int finalClipNumber = 0, finalMuzzleCount = 0, finalPierceNumber = 0;
  float finalFireDelay = 0, finalStartDelay = 0;  // seconds
  float finalInitialSpeed = 0;                    // metres a second
  float finalPierceDmgRatio = 0;
  float realFireTime = 0;  // seconds of an attack
  float gravity = 0;
  bool enableTracking = false;
  Vec3 launchDir, launchDirNormalized;  // the solution for the target, with its speed and without

 private:
  bool HasRoot() const;                // logs if not
  bool CanFire(LoopType order) const;  // logs the reason if not
  float CalculateRealFireTime() const;
  int FireTogetherCount() const;
  std::string customBullet;
};
