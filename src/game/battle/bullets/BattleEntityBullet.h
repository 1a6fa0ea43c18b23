#pragma once
// A bullet in flight. It sweeps a sphere along its path, damages actors it touches, and may explode, pierce, hit again
// after a while or turn towards a target. At its end it notifies the weapon that fired it, and stays visible for a
// moment, so that its trail can fade.
//
// A bullet's asset is the key of its row in TbBulletInfo, and its template decides its class.
#include "game/battle/weapons/BattleEntityBulletInfo.h"

// The actor that a body belongs to, or null. Logs bodies of the layer `targetable` that belong to none.
EntityTargetable* TouchedActor(ColliderId body);

class BattleEntityBulletBase : public GameLogicEntity {
 public:
  const Config::BulletInfo* bulletInfo = nullptr;
  BattleEntityBulletInfo* bulletInfoFromWeapon = nullptr;  // valid while shown
  Ref<EntityTargetable> currentTarget;
  float finalRadius = 0, finalLifeTime = -1, finalExplosionRadius = 0;  // -1: lives until something ends it
  Vec3 velocity;
  float DelayCheckHit = 0;  // seconds of flight before it can hit
  bool IsBulletActive() const { return isBulletActive; }

  void BulletDisable();  // ends its flight and notifies the weapon
  void BulletHide();
  void HideByLifeTime();  // ends its flight if its time is over; that of fire and the like also with its shooter
  void ClearTarget() { currentTarget = nullptr; }

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;

 protected:
  BattleEntityWeaponBase* Weapon() const { return bulletInfoFromWeapon->weapon.Get(); }
  virtual void HitHide();       // after a hit: ends it unless IsDot
  virtual void SearchTarget();  // the nearest one

  bool CanHurt(const EntityTargetable& target) const;
  EntityTargetable* CheckTarget(ColliderId body) const;  // its actor; null if it cannot be hurt
  // Not hit yet or, for bullets with MultiHit, long enough ago.
  bool MayHit(const EntityTargetable& target) const;
  void AddToMultiHitDict(const EntityTargetable& target) { RememberTime(hitTimes, target); }
  // The same for all bullets of this name together, if they have MultiHit.
  bool CheckGlobalMultiHit(const EntityTargetable& target) const;
  void AddToGlobalMultiHitDict(const EntityTargetable& target) const;
  virtual Pooled<DamageInfo> MakeHit(EntityTargetable& target, Vec3 point, Vec3 direction) const;
  void Deal(Pooled<DamageInfo> hit, bool isHeard = true) const;
  void Explosion();
  // Counts a hit; false when it was the last one.
  bool ContinueAfterHit();
  virtual bool SurvivesHits() const { return bulletInfo->IsDot; }  // else it ends once it cannot pierce

  std::vector<EntityTargetable*> SearchEnemy() const;
  void Choose(EntityTargetable* target);

  float timeElapsed = 0;  // seconds of flight; since its end afterwards

  struct HitTime {
    int entityId;
    double at;  // game time
  };
  static const HitTime* FindTime(const std::vector<HitTime>& times, const EntityTargetable& target);
  static void RememberTime(std::vector<HitTime>& times, const EntityTargetable& target);
  std::vector<HitTime> hitTimes, searchTimes;  // by target; SearchEnemy reads searchTimes

 private:
  void FindSizes();
  Task<> ExplodeBySelf();
  bool isBulletActive = false;
};

// Has no flight of its own: it stays where it was fired, and does what its row says.
class BattleEntityPhysicsBullet : public BattleEntityBulletBase {};

// Flies by itself.
class BattleEntityRaycastBullet : public BattleEntityBulletBase {
 public:
  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;

 protected:
  // Finds what a sphere touches along this path; false when nothing.
  virtual bool HitCheck(Vec3 way);
  virtual void OnHit();
  void HitGround();
  virtual void Fly(float elapsed);  // one step

  std::span<const QueryHit> Hits() const { return {raycastHits, static_cast<size_t>(hitCount)}; }
  Vec3 currentPosition, targetPosition;

 private:
  void AdjustVelocity(float elapsed);
  QueryHit raycastHits[64];
  int hitCount = 0;
};
