#include "game/battle/skills/EnhanceSkillWater.h"

#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"

REGISTER(Component, EnhanceSkillWater);

void EnhanceSkillWater::InitSkill() {
  m_currentCountercurrentLayers = m_waterShieldParticleEntityId = 0;
  m_isProcessingDamage = false;
  EnhanceSkillBase::InitSkill();
  if (!StateInfo()) return;
  StateInfo()->OnBeHittedCallback.Add(this, [this](DamageInfo* const& hit) { OnPlayerHurt(*hit); });
  OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnWetEffectTriggered(*buff); });
  AfterSkillRelease.Add(this, [this](Skill* const& skill) { OnWaterSkillReleased(*skill); });
}
void EnhanceSkillWater::RemoveSkill() {
  RemoveWaterShieldEffect();
  EnhanceSkillBase::RemoveSkill();
}
void EnhanceSkillWater::BattleWaveStart() {
  EnhanceSkillBase::BattleWaveStart();
  m_currentCountercurrentLayers = 0;
}

void EnhanceSkillWater::SetUpWeapon(size_t, Weapon& weapon) {
  Set(weapon, AttributeType::dmgRatio, SkillData.aimingDmgRatio);
}

void EnhanceSkillWater::OnWetEffectTriggered(const BuffBase& buff) {
  if (SkillData.enableWetTrigger && dynamic_cast<const BuffWater*>(&buff) &&
      RollSkillChance(SkillData.wetTriggerChance) && LivingHero())
    AddCountercurrentLayers(SkillData.wetTriggerLayers);
}
void EnhanceSkillWater::OnWaterSkillReleased(const Skill& skill) {
  if (SkillData.enableWaterSkillTrigger && LivingHero() && IsSkillOfElement(skill, ElementEntityTypeTag::Water))
    AddCountercurrentLayers(SkillData.waterSkillTriggerLayers);
}

void EnhanceSkillWater::AddCountercurrentLayers(int count) {
  const int before = m_currentCountercurrentLayers;
  m_currentCountercurrentLayers = std::min(before + count, SkillData.maxCountercurrentLayers);
  if (m_currentCountercurrentLayers == before) return;
  ShowNumber(GetNode().WorldPosition(), DamageType::WaterShield, count);
  if (before == 0 && !m_waterShieldParticleEntityId)
    m_waterShieldParticleEntityId = EntityParticleLoop::CreateParticleAndAttach("skill_WaterShield_hold", {}, 1, *this);
}
void EnhanceSkillWater::ConsumeCountercurrentLayer() {
  if (m_currentCountercurrentLayers > 0 && --m_currentCountercurrentLayers == 0) RemoveWaterShieldEffect();
}
void EnhanceSkillWater::RemoveWaterShieldEffect() {
  if (const int id = std::exchange(m_waterShieldParticleEntityId, 0)) EntityParticleLoop::HideParticle(id);
}

// Hits that this causes in turn are ignored.
void EnhanceSkillWater::OnPlayerHurt(DamageInfo& hit) {
  if (hit.Targetter != BattleHero() || !hit.Attacker || hit.Attacker->campType == CampType::Defender) return;
  if (m_currentCountercurrentLayers <= 0 || m_isProcessingDamage) return;
  m_isProcessingDamage = true;
  ConsumeCountercurrentLayer();
  hit.Damage = CeilToInt((1 - SkillData.damageReductionPercent) * static_cast<float>(hit.Damage));
  ReleaseBulletCounterattack(hit);
  if (SkillData.enableHealthRestore && BattleHero()) BattleHero()->HpAddRatio(SkillData.healthRestorePercent);
  m_isProcessingDamage = false;
}
void EnhanceSkillWater::ReleaseBulletCounterattack(const DamageInfo& hit) {
  if (hit.Attacker && BattleHero()) CreateAimingBullet(*hit.Attacker);
}
void EnhanceSkillWater::CreateAimingBullet(const EntityTargetable& target) {
  Raise(AttachedWeapon());
  Fire(AttachedWeapon(), &target);
}

void EnhanceSkillWater::TestBulletCounterattack() {
  const auto& enemies = BattleControl::Instance->EnemyDicts();
  if (enemies.empty()) return;
  auto hit = DamageInfo::Create(nullptr, BattleHero());
  hit->Attacker = enemies.begin()->second;
  ReleaseBulletCounterattack(*hit);
}
