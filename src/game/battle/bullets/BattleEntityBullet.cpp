#include "game/battle/bullets/BattleEntityBullet.h"

#include <algorithm>
#include <map>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/audio/Audio.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/battle/weapons/SkillWeapon.h"
#include "game/config/AttributeType.h"

REGISTER(Component, BattleEntityPhysicsBullet);
REGISTER(Component, BattleEntityRaycastBullet);

namespace {
constexpr size_t MostNear = 100;       // bodies that one explosion or search finds
constexpr float TooStrongToMiss = 60;  // tracking strength from which on a bullet without a target ends
constexpr float NoEnd = -1;
}  // namespace

// ---- A shot begins

void BattleEntityBulletBase::InitLogicTag() { logicTag.AddMainTag(MainEntityTypeTag::Bullet); }

void BattleEntityBulletBase::OnInit(Recyclable* userData) {
  GameLogicEntity::OnInit(userData);
  bulletInfo = Tables::TbBulletInfo.GetOrDefault(AssetName());
  if (!bulletInfo) throw std::runtime_error(fmt::format("子弹配置表BulletInfo错误,没有{}的信息", AssetName()));
}

void BattleEntityBulletBase::OnShow(Recyclable* userData) {
  GameLogicEntity::OnShow(userData);
  bulletInfoFromWeapon = &dynamic_cast<BattleEntityBulletInfo&>(*userData);
  timeElapsed = 0;
  isBulletActive = true;
  velocity = {};
  hitTimes.clear();
  searchTimes.clear();
  GetNode().SetWorldPosition(bulletInfoFromWeapon->firePos);
  DelayCheckHit = bulletInfo->DelayHitCheck;
  EntityTargetable* aimedAt = bulletInfoFromWeapon->target.Get();  // without one it searches in flight
  if (aimedAt && aimedAt->Visible()) Choose(aimedAt);
  FindSizes();
  if (bulletInfo->IsDot && bulletInfo->DotEffect)
    EntityParticleLoop::CreateParticle(*bulletInfo->DotEffect, GetNode().WorldPosition(), {}, 2 * finalRadius,
                                       std::max(finalLifeTime, 0.f));
  if (bulletInfo->SelfExplosion) ExplodeBySelf();
}

// The weapons of skills have numbers of their own. The shooter's affixes change how far explosions reach.
void BattleEntityBulletBase::FindSizes() {
  finalRadius = bulletInfo->BulletRadius;
  finalLifeTime = bulletInfo->LifeTime;
  finalExplosionRadius = bulletInfo->ExplosionRadius;
  if (const auto* weapon = dynamic_cast<BattleEntitySkillWeapon*>(Weapon())) {
    finalRadius = weapon->attributeHolders.Get(AttributeType::bulletRadius, finalRadius);
    finalLifeTime = weapon->attributeHolders.Get(AttributeType::lifeTime, finalLifeTime);
    finalExplosionRadius = weapon->attributeHolders.Get(AttributeType::explosionRadius, finalExplosionRadius);
  }
  const EntityTargetable* shooter = Weapon() ? Weapon()->actor.Get() : nullptr;
  if (bulletInfo->IsExplosion && shooter && shooter->stateInfo)
    finalExplosionRadius =
        shooter->stateInfo->AttributeHolder->GetAttValueWith(AttributeType::explosionRadius, finalExplosionRadius);
}

// ---- And ends

void BattleEntityBulletBase::OnHide(bool isShutdown) {
  GameLogicEntity::OnHide(isShutdown);
  ClearTarget();
}

void BattleEntityBulletBase::OnUpdate(float elapsed, float) {
  timeElapsed += elapsed;
  if (isBulletActive)
    HideByLifeTime();
  else if (timeElapsed >= bulletInfo->DelayHideTime)
    BulletHide();
}

void BattleEntityBulletBase::HideByLifeTime() {
  bool isTimeUp = finalLifeTime > NoEnd && finalLifeTime < timeElapsed;
  bool isShooterGone = bulletInfo->IsDot && (!Weapon() || !Weapon()->actor || Weapon()->actor->IsDead);
  if (isTimeUp || isShooterGone) BulletDisable();
}

void BattleEntityBulletBase::BulletDisable() {
  if (!std::exchange(isBulletActive, false)) return;
  if (BattleEntityWeaponBase* weapon = Weapon()) weapon->BulletDisable(GetNode().WorldPosition());
  timeElapsed = 0;
  if (bulletInfo->DelayHideTime <= 0) BulletHide();
}
void BattleEntityBulletBase::BulletHide() { GameEntities().HideEntity(this); }
void BattleEntityBulletBase::HitHide() {
  if (!bulletInfo->IsDot) BulletDisable();
}

bool BattleEntityBulletBase::ContinueAfterHit() {
  if (!SurvivesHits() && !bulletInfoFromWeapon->CanPierce()) {
    HitHide();
    return false;
  }
  ClearTarget();
  bulletInfoFromWeapon->hitTimes++;
  return true;
}

// ---- Valid targets

EntityTargetable* TouchedActor(ColliderId body) {
  EntityTargetable* actor = EntityTargetable::Of(body);
  const Collider* collider = actor ? nullptr : Collider::Of(body);
  if (!collider || collider->GetNode().layer != static_cast<int>(Layer::targetable)) return actor;
  const Node& node = collider->GetNode();
  if (!node.GetInParents<EntityTargetable>())  // else it has just been hidden
    Log::Error("LayerMask为targetable的必须包含TargetableTrigger脚本.{}", node.Parent() ? node.Parent()->name : "");
  return nullptr;
}

bool BattleEntityBulletBase::CanHurt(const EntityTargetable& target) const {
  return target.campType != bulletInfoFromWeapon->attackerCampType && target.Visible() && target.CanBeStruck();
}
EntityTargetable* BattleEntityBulletBase::CheckTarget(ColliderId body) const {
  EntityTargetable* target = TouchedActor(body);
  return target && CanHurt(*target) ? target : nullptr;
}

const BattleEntityBulletBase::HitTime* BattleEntityBulletBase::FindTime(const std::vector<HitTime>& times,
                                                                        const EntityTargetable& target) {
  auto found = std::ranges::find(times, target.Id(), &HitTime::entityId);
  return found == times.end() ? nullptr : &*found;
}
void BattleEntityBulletBase::RememberTime(std::vector<HitTime>& times, const EntityTargetable& target) {
  auto known = std::ranges::find(times, target.Id(), &HitTime::entityId);
  if (known == times.end()) known = times.insert(known, {.entityId = target.Id()});
  known->at = Time.game;
}

bool BattleEntityBulletBase::MayHit(const EntityTargetable& target) const {
  const HitTime* last = FindTime(hitTimes, target);
  return !last || (bulletInfo->MultiHit && Time.game - last->at >= bulletInfo->MultiHitInterval);
}

// Game time of the last hit, by bullet and target. Emptied for each battle, whose targets have new ids.
static auto& G_LastHitTimeDict() {
  static std::map<std::pair<const Config::BulletInfo*, int>, double> times;
  static Ref<BattleRunData> battle;
  if (battle.Get() != &Run()) times.clear();
  battle = &Run();
  return times;
}
bool BattleEntityBulletBase::CheckGlobalMultiHit(const EntityTargetable& target) const {
  if (!bulletInfo->MultiHit) return true;
  const auto& times = G_LastHitTimeDict();
  const auto last = times.find({bulletInfo, target.Id()});
  return last == times.end() || Time.game - last->second >= bulletInfo->MultiHitInterval;
}
void BattleEntityBulletBase::AddToGlobalMultiHitDict(const EntityTargetable& target) const {
  if (bulletInfo->MultiHit) G_LastHitTimeDict()[{bulletInfo, target.Id()}] = Time.game;
}

// ---- Hits

Pooled<DamageInfo> BattleEntityBulletBase::MakeHit(EntityTargetable& target, Vec3 point, Vec3 direction) const {
  const BattleEntityBulletInfo& info = *bulletInfoFromWeapon;
  auto hit = DamageInfo::Create(Weapon(), &target);
  hit->Damage = info.GetDmg();
  hit->IsCritical = Util::Random.RandomRoll(info.critRate);
  hit->CritDmg = info.GetCritDmg();
  hit->hitPosition = point;
  hit->hitDir = direction;
  hit->Impact = info.impact;
  hit->AddDamageTags(info.action->DamageTag);
  hit->AddElementType(info.action->ElementList);
  hit->damageType = info.damageType;
  return hit;
}

void BattleEntityBulletBase::Deal(Pooled<DamageInfo> hit, bool isHeard) const {
  Ref<EntityTargetable> target = hit->Targetter;
  if (bulletInfo->HitEffect)
    EntityParticleOnce::CreateParticle(*bulletInfo->HitEffect, target->TargetPos(), hit->hitDir, GetNode().Scale().x);
  if (isHeard && bulletInfo->HitSound) Audio::PlayAt(*bulletInfo->HitSound, GetNode().WorldPosition());
  target->TakeDamage(std::move(hit));
}

// Whether the effect of another explosion, as large and begun just now beside it, also stands for this one: more of
// them would only hide the fighters.
static bool IsSeenInAnother(const std::string& effect, Vec3 center, float radius) {
  struct Seen {
    std::string effect;
    Vec3 center;
    float radius;
    double begun;
  };
  constexpr double Moment = 0.3;  // seconds
  static std::vector<Seen> recent;
  std::erase_if(recent, [](const Seen& blast) { return std::abs(Time.game - blast.begun) > Moment; });
  for (const Seen& blast : recent)
    if (blast.effect == effect && blast.radius >= radius && Distance(blast.center, center) < radius) return true;
  recent.push_back({effect, center, radius, Time.game});
  return false;
}

void BattleEntityBulletBase::Explosion() {
  if (!bulletInfo->IsExplosion) return;
  const Vec3 center = GetNode().WorldPosition();
  if (bulletInfo->ExplosionEffect && !IsSeenInAnother(*bulletInfo->ExplosionEffect, center, finalExplosionRadius))
    EntityParticleOnce::CreateParticle(*bulletInfo->ExplosionEffect, center, {}, 2 * finalExplosionRadius);
  if (bulletInfo->ExplosionSound) Audio::PlayAt(*bulletInfo->ExplosionSound, center);

  EntityTargetable* near[MostNear];
  int count = EntityTargetable::Near(center, finalExplosionRadius, near);
  for (int i = 0; i < count; i++) {
    EntityTargetable& target = *near[i];
    if (!CanHurt(target)) continue;
    if (!bulletInfo->MultiHit) RememberTime(searchTimes, target);
    if (!Weapon()) return HitHide();
    constexpr bool IsHeard = false;  // the explosion is, once for all
    const Vec3 way = (target.TargetPos() - center).Normalized();
    Deal(BattleEntityBulletBase::MakeHit(target, target.TargetPos(), way), IsHeard);  // a plain one, also of a knife
  }
  ContinueAfterHit();
}

Task<> BattleEntityBulletBase::ExplodeBySelf() {
  co_await Delay(bulletInfo->SelfExplosionTime);
  Explosion();
}

// ---- Searching for targets

std::vector<EntityTargetable*> BattleEntityBulletBase::SearchEnemy() const {
  std::vector<EntityTargetable*> found;
  if (!bulletInfoFromWeapon->enableTracking) return found;
  EntityTargetable* near[MostNear];
  int count = EntityTargetable::Near(GetNode().WorldPosition(), bulletInfoFromWeapon->searchRadius, near);
  for (EntityTargetable* target : std::span(near, static_cast<size_t>(count))) {
    if (!target->IsFighting() || target->campType == CampType::Defender) continue;
    const HitTime* last = FindTime(searchTimes, *target);
    if (last && (!bulletInfo->RepeatSearchEnemy || Time.game - last->at < bulletInfo->RepeatSearchInterval)) continue;
    found.push_back(target);
  }
  return found;
}

void BattleEntityBulletBase::Choose(EntityTargetable* target) {
  currentTarget = target;
  if (target && target->Visible()) RememberTime(searchTimes, *target);
  if (!target && bulletInfoFromWeapon->TrackingAt(timeElapsed) >= TooStrongToMiss) BulletDisable();
}

void BattleEntityBulletBase::SearchTarget() {
  std::vector<EntityTargetable*> all = SearchEnemy();
  auto distance = [this](const EntityTargetable* t) {
    return (t->TargetPos() - GetNode().WorldPosition()).SquaredLength();
  };
  auto nearest = std::ranges::min_element(all, {}, distance);
  Choose(nearest == all.end() ? nullptr : *nearest);
}

// ---- Flight

void BattleEntityRaycastBullet::OnShow(Recyclable* userData) {
  BattleEntityBulletBase::OnShow(userData);
  velocity = bulletInfoFromWeapon->launchDir;
  currentPosition = targetPosition = GetNode().WorldPosition();
}

void BattleEntityRaycastBullet::OnUpdate(float elapsed, float realElapsed) {
  // In steps of about a usual frame: longer ones would turn too coarsely and hit others on the way.
  constexpr float StepsPerSecond = 60;
  const int steps = std::max(1, RoundHalfEven(elapsed * StepsPerSecond));
  const float step = elapsed / static_cast<float>(steps);
  for (int i = 0; i < steps && Visible(); i++) {
    BattleEntityBulletBase::OnUpdate(step, realElapsed);
    if (IsBulletActive() && Visible() && step > 0) Fly(step);
  }
}

void BattleEntityRaycastBullet::Fly(float elapsed) {
  if (!currentTarget || !currentTarget->Visible() || currentTarget->IsDead) SearchTarget();
  if (!IsBulletActive() || !Visible()) return;
  if (currentTarget) targetPosition = currentTarget->TargetPos();
  AdjustVelocity(elapsed);
  Vec3 next = currentPosition + velocity * elapsed - Vec3{0, bulletInfoFromWeapon->gravity * timeElapsed * elapsed, 0};
  if (HitCheck(next - currentPosition)) OnHit();
  if (!Visible()) return;
  GetNode().LookAt(next);
  GetNode().SetWorldPosition(next);
  currentPosition = next;
}

void BattleEntityRaycastBullet::AdjustVelocity(float elapsed) {
  if (!currentTarget) return;
  float part = Clamp01(bulletInfoFromWeapon->TrackingAt(timeElapsed) * elapsed);
  Vec3 way = velocity.Normalized(), wanted = (targetPosition - currentPosition).Normalized();
  velocity = Lerp(way, wanted, part).Normalized() * velocity.Length();
}

bool BattleEntityRaycastBullet::HitCheck(Vec3 way) {
  hitCount = 0;
  if (timeElapsed < DelayCheckHit) return false;
  if (way == Vec3{}) way = GetNode().Forward() * 0.01f;
  hitCount = Physics::World().Sweep(currentPosition, way.Normalized(), way.Length(), finalRadius,
                                    {bulletInfoFromWeapon->collisionLayer}, raycastHits);
  return hitCount > 0;
}

void BattleEntityRaycastBullet::HitGround() {
  if (bulletInfo->HitEffect)
    EntityParticleOnce::CreateParticle(*bulletInfo->HitEffect, GetNode().WorldPosition(), {}, GetNode().Scale().x);
  HitHide();
}

void BattleEntityRaycastBullet::OnHit() {
  for (const QueryHit& touched : Hits()) {
    if (!Visible()) return;
    if (Physics::World()[touched.collider].layer == static_cast<int>(Layer::ground) && bulletInfo->HitGround) {
      if (bulletInfo->IsExplosion) return Explosion();
      if (!bulletInfo->IsDot) return HitGround();
    }
    EntityTargetable* target = CheckTarget(touched.collider);
    if (!target || !MayHit(*target)) continue;
    if (bulletInfo->IsExplosion) {
      AddToMultiHitDict(*target);
      return Explosion();
    }
    if (!bulletInfo->MultiHit) RememberTime(searchTimes, *target);
    if (!Weapon()) return HitHide();
    AddToMultiHitDict(*target);
    Deal(MakeHit(*target, touched.point, -touched.normal));
    if (!ContinueAfterHit()) return;
  }
}
