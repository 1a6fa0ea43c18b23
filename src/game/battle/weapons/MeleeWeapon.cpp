#include "game/battle/weapons/MeleeWeapon.h"

#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"

REGISTER(Component, BattleEntityMeleeWeaponBase);
REGISTER(Component, BattleEntityEnemyMeleeWeaponBase);
REGISTER(Component, WeaponBlade);

void BattleEntityMeleeWeaponBase::InitLogicTag() {
  BattleEntityWeaponBase::InitLogicTag();
  logicTag.AddSubTag(SubEntityTypeTag::MeleeWeapon);
}

void BattleEntityMeleeWeaponBase::OnShow(Recyclable* userData) {
  BattleEntityWeaponBase::OnShow(userData);
  meleeActionInfo = &Tables::TbMeleeActionInfo.Get(weaponBaseInfo->ActionDataKey.value_or(equipName));
  UnlockActions(weightedDataList, meleeActionInfo->ActionData, nullptr);
}
void BattleEntityMeleeWeaponBase::OnHide(bool isShutdown) {
  BattleEntityWeaponBase::OnHide(isShutdown);
  weightedDataList.Clear();
}
void BattleEntityMeleeWeaponBase::AddWeaponAction(const std::string& actionAffix) {
  UnlockActions(weightedDataList, meleeActionInfo->ActionData, &actionAffix);
}

// ---- The next swing

void BattleEntityMeleeWeaponBase::NextWeaponAction() {
  if (!actor || !actor->stateInfo) return;
  auto [action, bonus] = DrawAction(weightedDataList);
  if (!action) return;
  currentMeleeActionData = action;
  SetBase(AttributeType::impact, action->Impact);
  SetBase(AttributeType::atkRadius, action->AttackRadius);
  SetBase(AttributeType::dmgRatio, action->DmgRatio);
  SetBase(AttributeType::coolDown, action->CoolDown);
  SetBase(AttributeType::attackTime, action->AttackTime);

  finalAttackRadius = Attribute(AttributeType::atkRadius);
  finalCoolDown = std::max(Attribute(AttributeType::coolDown), 0.01f);
  finalAttackTime = Attribute(AttributeType::attackTime);
  finalDmgRatio = std::max(Attribute(AttributeType::dmgRatio) + bonus, 0.f);
  finalImpact = Attribute(AttributeType::impact);
  actor->SetAttackRadius(finalAttackRadius);
  realCoolDownTime = finalCoolDown + finalAttackTime;
}

void BattleEntityMeleeWeaponBase::CheckAttack() {
  if (!actor->Visible() || Time.game <= nextFireTime || !IsBattleOn()) return;
  const EntityTargetable* target = actor->currentTarget.Get();
  if (actor->IsInImpact || !target) return;
  float distance = Distance(actor->FootPos(), target->FootPos()) - actor->ActorRadius - target->ActorRadius;
  if (distance <= finalAttackRadius && AngleCheck()) BeginAttack();
}

bool BattleEntityMeleeWeaponBase::AngleCheck() {
  if (!currentMeleeActionData || currentMeleeActionData->AngleCheck == 0) return true;
  Vec3 way = actor->currentTarget->TargetPos() - actor->FootPos();
  return AngleBetween(actor->GetNode().Forward().OnGround(), way.OnGround()) < currentMeleeActionData->AngleCheck;
}

// ---- Swinging

Task<> BattleEntityMeleeWeaponBase::Attack(Ref<EntityTargetable>) {
  co_await CancelWith(&attackCancel);
  AttackStart();
  if (!currentMeleeActionData) co_return AttackEnd();
  const Config::MeleeActionData& action = *currentMeleeActionData;
  // An attack begins when a target is in reach, so the blade must grow with the reach, or it would miss.
  if (finalAttackRadius > 0 && action.AttackRadius > 0)
    GetNode().SetScale(Vec3{1, 1, 1} * (finalAttackRadius / action.AttackRadius));
  if (!action.ActionAffix.empty()) OnSpecialActionEvent.Send();
  if (actor && action.ActorAniName) actor->PlayAttackAni(*action.ActorAniName, finalAttackTime, action.LockRotate);
  if (action.WeaponAniName) Animator::PlayOn(&GetNode(), *action.WeaponAniName);
  if (action.AttackEffect && attackEffectRoot)
    EntityParticleOnce::CreateParticle(*action.AttackEffect, attackEffectRoot->WorldPosition());
  if (action.LockRotate) {
    isLockRotation = true;
    saveLocalRotation = GetNode().Rotation();
    saveLockRotation = GetNode().WorldRotation();
  }
  co_await Delay(finalAttackTime);
  AttackEnd();
}

void BattleEntityMeleeWeaponBase::AttackEnd() {
  if (std::exchange(isLockRotation, false)) GetNode().SetRotation(saveLocalRotation);
  BattleEntityWeaponBase::AttackEnd();
}

void BattleEntityMeleeWeaponBase::OnUpdate(float elapsed, float realElapsed) {
  BattleEntityWeaponBase::OnUpdate(elapsed, realElapsed);
  if (isLockRotation) GetNode().SetWorldRotation(saveLockRotation);
}

// Called by the clips of weapon models.
void BattleEntityMeleeWeaponBase::AnimationEvent(std::string_view name, std::string_view) {
  if (name == "PlayAttackSfx") PlayAttackSfx();
}
void BattleEntityMeleeWeaponBase::PlayAttackSfx() {
  if (currentMeleeActionData && currentMeleeActionData->AttackSound)
    Audio::PlayAt(*currentMeleeActionData->AttackSound, GetNode().WorldPosition());
}

// ---- Hitting

bool BattleEntityMeleeWeaponBase::CanHit(const EntityTargetable& target) const {
  return actor && target.campType != actor->campType;
}

void BattleEntityMeleeWeaponBase::FillHit(DamageInfo& hit, Vec3 at) const {
  hit.Damage = CalculateDmg();
  hit.CritDmg = CalculateCritDmg();
  hit.IsCritical = CheckCritic();
  hit.Impact = finalImpact;
  hit.hitDir = (at - actor->FootPos()).Normalized();
}

void WeaponBlade::TriggerEntered(Collider& body) {
  if (auto* weapon = GetNode().GetInParents<BattleEntityMeleeWeaponBase>()) weapon->Touch(body);
}

void BattleEntityMeleeWeaponBase::Touch(const Collider& body) {
  EntityTargetable* target = IsAttacking ? EntityTargetable::Of(body.Id()) : nullptr;
  if (!target || !currentMeleeActionData || !target->CanBeStruck() || !CanHit(*target)) return;
  const Config::MeleeActionData& action = *currentMeleeActionData;
  auto hit = DamageInfo::Create(this, target);
  FillHit(*hit, body.GetNode().WorldPosition());
  hit->hitPosition = target->TargetPos();
  hit->AddDamageTags(action.DamageTag);
  hit->AddElementType(action.ElementList);
  hit->damageType = WeaponDamageType;
  if (action.HitEffect)
    EntityParticleOnce::CreateParticle(*action.HitEffect, hit->hitPosition, hit->hitDir, GetNode().Scale().x);
  Audio::PlayOneOf(action.HitSound, hit->hitPosition);
  target->TakeDamage(std::move(hit));
}

// ---- Weapons of enemies' skills

void BattleEntityWeaponBase::CreateEnemyMeleeWeapon(const std::string& name, EntityTargetable& owner,
                                                    std::function<void(BattleEntityEnemyMeleeWeaponBase&)> onShown) {
  CreateSkillWeapon(name, &owner, std::move(onShown));
}

void BattleEntityEnemyMeleeWeaponBase::AttackBySkill() { Attack(nullptr); }

void BattleEntityEnemyMeleeWeaponBase::NextWeaponAction() {
  currentMeleeActionData = weightedDataList.GetRandomItem();
  if (!currentMeleeActionData) return;
  finalAttackTime = currentMeleeActionData->AttackTime;
  finalImpact = currentMeleeActionData->Impact;
  finalCoolDown = currentMeleeActionData->CoolDown;
  realCoolDownTime = finalCoolDown + finalAttackTime;
}
bool BattleEntityEnemyMeleeWeaponBase::CanHit(const EntityTargetable& target) const {
  return target.campType != CampType::Attacker;
}
void BattleEntityEnemyMeleeWeaponBase::FillHit(DamageInfo& hit, Vec3 at) const {
  const float ratio = customAttributeDict.Get("dmgByHpRatio");
  if (ratio <= 0) throw std::runtime_error(equipName + " has no dmgByHpRatio");
  hit.Damage = CeilToInt(static_cast<float>(hit.Targetter->maxHp) * ratio);
  hit.hitDir = (at - GetNode().WorldPosition()).Normalized();
}
