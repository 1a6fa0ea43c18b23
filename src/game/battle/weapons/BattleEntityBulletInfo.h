#pragma once
// The values that a weapon passes to each bullet it fires.
#include "engine/animation/Curve.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/config/BattleEnums.h"

struct BulletValues {
  Ref<BattleEntityWeaponBase> weapon;
  Ref<EntityTargetable> target;  // aimed at; may be none
  CampType attackerCampType = CampType::None;
  uint32_t collisionLayer = MaskOf(static_cast<int>(Layer::targetable)) | MaskOf(static_cast<int>(Layer::ground));

  // ---- Flight
  Vec3 firePos;
  Vec3 launchDir;                        // metres a second
  float gravity = 0;                     // downwards
  bool enableTracking = false;           // looks for another target when it has lost its own
  float trackingStrength = 0;            // how fast it turns to its target
  const Curve* trackingCurve = nullptr;  // strength over its age; replaces the number
  float searchRadius = 0;

  // ---- Damage
  int dmg = 0, critDmg = 0;
  float critRate = 0, impact = 0;
  int pierceNumber = 0;      // hits that it passes through
  float pierceDmgRatio = 0;  // added to the damage for each hit already made
  int hitTimes = 0;
  const Config::RangeActionData* action = nullptr;  // gives its hits their tags and elements
  DamageType damageType = DamageType::None;
  bool switchPull = false;  // of sea mines: they draw enemies in

  float TrackingAt(float age) const { return trackingCurve ? trackingCurve->At(age) : trackingStrength; }
  bool CanPierce() const { return hitTimes < pierceNumber; }
  int GetDmg() const { return AfterPierces(dmg); }
  int GetCritDmg() const { return AfterPierces(critDmg); }

 private:
  int AfterPierces(int damage) const {
    if (pierceDmgRatio == 0) return damage;
    float ratio = pierceDmgRatio * static_cast<float>(hitTimes) + 1;
    return ToInt(std::max(ratio * static_cast<float>(damage), 0.f));
  }
};

struct BattleEntityBulletInfo : Recyclable, BulletValues {
  static Pooled<BattleEntityBulletInfo> Create(const BulletValues& values) {
    auto info = RecyclePool::Take<BattleEntityBulletInfo>();
    static_cast<BulletValues&>(*info) = values;
    return info;
  }
  void Clear() override { static_cast<BulletValues&>(*this) = {}; }
};
