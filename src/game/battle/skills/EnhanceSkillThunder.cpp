#include "game/battle/skills/EnhanceSkillThunder.h"

#include <algorithm>

#include "base/Contains.h"
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"

REGISTER(Component, EnhanceSkillThunder);

void EnhanceSkillThunder::InitSkill() {
  m_currentThunderLayers = m_electricityParticleEntityId = m_pendingAoeTriggers = 0;
  EnhanceSkillBase::InitSkill();
  if (!Owner()) return;
  OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnParalysisTriggered(*buff); });
  OnHurtEvent.Add(this, [this](DamageInfo* const& hit) { OnThunderCritTriggered(*hit); });
}
void EnhanceSkillThunder::RemoveSkill() {
  ClearThunderLayers();
  EnhanceSkillBase::RemoveSkill();
}
void EnhanceSkillThunder::BattleWaveStart() {
  EnhanceSkillBase::BattleWaveStart();
  const int effect = std::exchange(m_electricityParticleEntityId, 0);  // it stays until the next clearing
  ClearThunderLayers();
  m_electricityParticleEntityId = effect;
}
// Many gains in one frame are one strike.
void EnhanceSkillThunder::LateUpdate() {
  const int strikes = std::exchange(m_pendingAoeTriggers, 0);
  if (strikes == 0 || !BattleHero() || !AttachedWeapon()) return;
  Set(*AttachedWeapon(), AttributeType::dmgRatio, SkillData.aoeDmgRatio * static_cast<float>(strikes));
  FireFrom(AttachedWeapon(), BattleHero()->FootPos());
}

void EnhanceSkillThunder::SetUpWeapon(size_t, Weapon& weapon) {
  Set(weapon, AttributeType::dmgRatio, SkillData.aoeDmgRatio);
  Set(weapon, AttributeType::explosionRadius, SkillData.aoeExplosionRadius);
}

static bool IsElectric() {
  return IContractController::Current && IContractController::Current->IsContractActive(ContractType::Electric);
}
void EnhanceSkillThunder::OnParalysisTriggered(const BuffBase& buff) {
  if (SkillData.enableParalysisTrigger && dynamic_cast<const BuffThunder*>(&buff) &&
      RollSkillChance(SkillData.paralysisTriggerChance) && LivingHero())
    AddThunderLayers(SkillData.paralysisTriggerLayers);
}
void EnhanceSkillThunder::OnThunderCritTriggered(const DamageInfo& hit) {
  const bool isThunder = Contains(hit.ElementType, ElementType::Thunder);
  if (SkillData.enableCritTrigger && hit.IsCritical && isThunder && hit.Attacker &&
      hit.Attacker->campType == CampType::Defender && RollSkillChance(SkillData.critTriggerChance) && LivingHero())
    AddThunderLayers(SkillData.critTriggerLayers);
}

void EnhanceSkillThunder::AddThunderLayers(int count) {
  if (count <= 0) return;
  const int before = m_currentThunderLayers;
  m_currentThunderLayers = std::min(before + count, SkillData.maxThunderLayers + (IsElectric() ? 2 : 0));
  m_remainingDuration = SkillData.duration + (IsElectric() ? 2.f : 0.f);
  ShowNumber(GetNode().WorldPosition(), DamageType::Electricity, count);
  if (before == 0 && m_currentThunderLayers > 0) {
    HealthRestoreLoop();
    if (!m_electricityParticleEntityId)
      m_electricityParticleEntityId =
          EntityParticleLoop::CreateParticleAndAttach("skill_Electricity_hold", {}, 1, *this);
  }
  UpdateBonuses();
  TriggerAoeEffect();
}
void EnhanceSkillThunder::RemoveThunderLayers(int count) {
  if (count <= 0) return;
  m_currentThunderLayers = std::max(m_currentThunderLayers - count, 0);
  if (m_currentThunderLayers > 0) return UpdateBonuses();
  restoring.Cancel();
  Withdraw();
}
void EnhanceSkillThunder::ClearThunderLayers() {
  m_currentThunderLayers = 0;
  m_remainingDuration = 0;
  restoring.Cancel();
  Withdraw();
  if (const int id = std::exchange(m_electricityParticleEntityId, 0)) EntityParticleLoop::HideParticle(id);
}

// Heals once a second; the layers end with it.
Task<> EnhanceSkillThunder::HealthRestoreLoop() {
  co_await CancelWith(&restoring);
  while (m_remainingDuration > 0) {
    co_await Delay(1);
    if (BattleHero())
      BattleHero()->HpAddRatio(SkillData.healthRestorePercentPerSecond * static_cast<float>(m_currentThunderLayers));
    m_remainingDuration -= 1;
  }
  ClearThunderLayers();
}

void EnhanceSkillThunder::UpdateBonuses() {
  const auto layers = static_cast<float>(m_currentThunderLayers);
  Withdraw();
  if (SkillData.enableCritDamageBonus)
    Apply(AttributeType::critDmgRatio, AlgorithmType::plus, SkillData.critDamageBonusPerLayer * layers, SourceText());
  if (SkillData.enableThunderDamageBonus)
    Apply(AttributeType::thunderDmgRatio, AlgorithmType::plus, SkillData.thunderDamageBonusPerLayer * layers,
          SourceText());
}
