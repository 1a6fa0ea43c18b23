// Bullets that differ from the common one in a step or two.
#include <algorithm>

#include "base/Random.h"
#include "engine/Node.h"
#include "engine/visual/ParticleSystem.h"
#include "game/battle/bullets/BattleEntityBullet.h"
#include "game/config/AttributeType.h"

namespace {
// Strikes a sector of a circle as soon as it is shown.
class ArcAoEBullet : public BattleEntityRaycastBullet {
 public:
  std::vector<Ref<ParticleSystem>> arcAoEParticles;
  RECORD(ArcAoEBullet, arcAoEParticles)

  void OnShow(Recyclable* userData) override {
    BattleEntityRaycastBullet::OnShow(userData);
    BattleEntityWeaponBase* weapon = Weapon();
    if (!weapon) return BulletDisable();
    _arcAngle = weapon->customAttributeDict.Get("arcAngle", _arcAngle);
    GetNode().SetWorldRotation(weapon->GetNode().WorldRotation());
    for (const Ref<ParticleSystem>& particles : arcAoEParticles) {
      if (!particles) continue;
      particles->arc = _arcAngle;
      particles->radius = finalRadius;
      particles->Play();
    }
    if (HitCheck(GetNode().Forward())) OnHit();
    BulletDisable();
  }
  void OnUpdate(float elapsed, float realElapsed) override { BattleEntityBulletBase::OnUpdate(elapsed, realElapsed); }

 protected:
  void OnHit() override {
    for (const QueryHit& touched : Hits()) {
      if (!Visible()) return;
      EntityTargetable* target = CheckTarget(touched.collider);
      if (!target || !MayHit(*target)) continue;
      Vec3 way = target->FootPos() - GetNode().WorldPosition();
      if (AngleBetween(GetNode().Forward(), way) > _arcAngle / 2) continue;
      AddToMultiHitDict(*target);
      if (bulletInfo->IsExplosion) return Explosion();
      auto hit = MakeHit(*target, touched.point, -touched.normal);
      hit->damageType = DamageType::None;
      Deal(std::move(hit));
      if (!ContinueAfterHit()) return;
    }
  }
  bool SurvivesHits() const override { return bulletInfo->MultiHit; }

 private:
  float _arcAngle = 90;  // degrees
};
REGISTER(Component, ArcAoEBullet);

// Deals no damage itself, but leaves fire on the ground on its way.
class BattleEntityParticleColliderBullet : public BattleEntityRaycastBullet {
 public:
  std::string BurnAreaBullet;   // the bullet asset of the fire
  float minGenDistance = 0.5f;  // metres between two fires
  RECORD(BattleEntityParticleColliderBullet, BurnAreaBullet, minGenDistance)

  void OnShow(Recyclable* userData) override {
    BattleEntityRaycastBullet::OnShow(userData);
    lastPos.reset();
    distance = 0;
  }

 protected:
  void Fly(float elapsed) override {
    BattleEntityRaycastBullet::Fly(elapsed);
    if (!Visible()) return;
    const Vec3 at = GetNode().WorldPosition();
    distance += Distance(std::exchange(lastPos, at).value_or(at), at);
    if (distance <= minGenDistance) return;
    distance -= minGenDistance;
    GenerateParticleBullet();
  }
  void OnHit() override {
    for (const QueryHit& touched : Hits()) {
      if (Physics::World()[touched.collider].layer == static_cast<int>(Layer::ground) && bulletInfo->HitGround)
        return HitHide();
      EntityTargetable* target = CheckTarget(touched.collider);
      if (!target || !MayHit(*target)) continue;
      AddToMultiHitDict(*target);
      if (!bulletInfo->MultiHit && !bulletInfoFromWeapon->CanPierce()) return HitHide();
      bulletInfoFromWeapon->hitTimes++;
    }
  }

 private:
  void GenerateParticleBullet() const {
    constexpr float Deepest = 100, AboveGround = 0.1f;
    const uint32_t ground = MaskOf(static_cast<int>(Layer::ground));
    QueryHit below = Physics::World().Raycast(GetNode().WorldPosition(), {0, -1, 0}, Deepest, {ground});
    if (!below || BurnAreaBullet.empty()) return;
    auto info = BattleEntityBulletInfo::Create(*bulletInfoFromWeapon);
    info->firePos = below.point + Vec3{0, AboveGround, 0};
    info->launchDir = {};
    GameEntities().ShowEntity<BattleEntityBulletBase>(BurnAreaBullet, "Default", nullptr, std::move(info));
  }
  std::optional<Vec3> lastPos;  // none until its first step is over, which does not count
  float distance = 0;           // flown since the last fire
};
REGISTER(Component, BattleEntityParticleColliderBullet);

// All bullets of one kind share one hit interval per target.
class BattleEntityRaycastGlobalBullet : public BattleEntityRaycastBullet {
 protected:
  void OnHit() override {
    for (const QueryHit& touched : Hits()) {
      if (!Visible()) return;
      EntityTargetable* target = CheckTarget(touched.collider);
      if (!target) continue;
      if (bulletInfo->IsExplosion) return Explosion();
      if (!CheckGlobalMultiHit(*target)) continue;
      if (!bulletInfo->MultiHit) RememberTime(searchTimes, *target);
      AddToGlobalMultiHitDict(*target);
      auto hit = MakeHit(*target, touched.point, -touched.normal);
      hit->damageType = DamageType::None;
      Deal(std::move(hit));
      bool goesOn = bulletInfo->MultiHit || bulletInfoFromWeapon->CanPierce();
      if (!goesOn) return HitHide();
      bulletInfoFromWeapon->hitTimes++;
    }
  }
};
REGISTER(Component, BattleEntityRaycastGlobalBullet);

// Lies on the ground, and pulls enemies in with `switchPull`.
class BattleEntitySeaMineBullet : public BattleEntityRaycastBullet {
 public:
  void OnShow(Recyclable* userData) override {
    BattleEntityRaycastBullet::OnShow(userData);
    leftIntervalTime = 0;
  }
  void OnUpdate(float elapsed, float realElapsed) override {
    BattleEntityRaycastBullet::OnUpdate(elapsed, realElapsed);
    if (!Visible()) return;
    if (bulletInfoFromWeapon->switchPull) Pull(elapsed);
  }

 private:
  static constexpr float SearchInterval = 0.1f, PullSpeed = 1;  // seconds, metres a second
  void Pull(float elapsed) {
    leftIntervalTime -= elapsed;
    if (leftIntervalTime <= 0) Search();
    for (const Ref<EntityTargetable>& enemy : caught)
      if (enemy && !enemy->IsDead)
        enemy->MoveBy((GetNode().WorldPosition() - enemy->FootPos()).Normalized() * (PullSpeed * elapsed));
  }
  void Search() {
    leftIntervalTime = SearchInterval;
    caught.clear();
    EntityTargetable* near[100];
    int count = EntityTargetable::Near(GetNode().WorldPosition(), finalRadius, near);
    for (int i = 0; i < count; i++)
      if (!near[i]->IsDead && near[i]->campType == CampType::Attacker) caught.push_back(near[i]);
  }
  std::vector<Ref<EntityTargetable>> caught;
  float leftIntervalTime = 0;
};
REGISTER(Component, BattleEntitySeaMineBullet);

// Turns to the farthest target that it can find.
class SearchFarBullet : public BattleEntityRaycastBullet {
 protected:
  void SearchTarget() override {
    std::vector<EntityTargetable*> all = SearchEnemy();
    auto distance = [this](const EntityTargetable* t) {
      return (t->TargetPos() - GetNode().WorldPosition()).SquaredLength();
    };
    auto farthest = std::ranges::max_element(all, {}, distance);
    Choose(farthest == all.end() ? nullptr : *farthest);
  }
};
REGISTER(Component, SearchFarBullet);

// Has a chance to hit much harder.
class ThrowKnifeBullet : public BattleEntityRaycastBullet {
 protected:
  Pooled<DamageInfo> MakeHit(EntityTargetable& target, Vec3 point, Vec3 direction) const override {
    auto hit = BattleEntityRaycastBullet::MakeHit(target, point, direction);
    hit->damageType = DamageType::None;
    const BattleEntityWeaponBase* weapon = Weapon();
    if (!weapon || !Util::Random.RandomRoll(weapon->customAttributeDict.Get("superChance"))) return hit;
    float ratio = Util::Random.Range(weapon->customAttributeDict.Get("minDmgRatio", 1),
                                     weapon->customAttributeDict.Get("maxDmgRatio", 1));
    hit->Damage = ToInt(static_cast<float>(hit->Damage) * ratio);
    float critical = 1 + (weapon->actor ? weapon->actor->GetAttribute(AttributeType::critDmgRatio) : 0);
    hit->CritDmg = RoundHalfEven(static_cast<float>(hit->Damage) * critical);
    hit->damageType = DamageType::ThrowKnife;
    return hit;
  }
  bool SurvivesHits() const override { return bulletInfo->MultiHit; }
};
REGISTER(Component, ThrowKnifeBullet);
}  // namespace
