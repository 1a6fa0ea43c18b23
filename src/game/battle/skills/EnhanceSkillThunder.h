#pragma once
#include <algorithm>

#include "base/Contains.h"
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/skills/EnhanceSkill.h"

struct EnhanceSkillThunderData : UpgradeSkillDataBase {
  int maxThunderLayers = 0;
  float healthRestorePercentPerSecond = 0;        // for each layer
  float duration = 0;                             // seconds after the last gain
  float aoeDmgRatio = 0, aoeExplosionRadius = 0;  // of the strike that comes with each gain
  bool enableParalysisTrigger = false;            // layers when an actor is electrified
  float paralysisTriggerChance = 0;
  int paralysisTriggerLayers = 0;
  bool enableCritDamageBonus = false, enableThunderDamageBonus = false;
  float critDamageBonusPerLayer = 0, thunderDamageBonusPerLayer = 0;
  bool enableCritTrigger = false;  // and for critical hits with thunder
  float critTriggerChance = 0;
  int critTriggerLayers = 0;
  RECORD_OF(EnhanceSkillThunderData, UpgradeSkillDataBase, maxThunderLayers, healthRestorePercentPerSecond, duration,
            aoeDmgRatio, aoeExplosionRadius, enableParalysisTrigger, paralysisTriggerChance, paralysisTriggerLayers,
            enableCritDamageBonus, enableThunderDamageBonus, critDamageBonusPerLayer, thunderDamageBonusPerLayer,
            enableCritTrigger, critTriggerChance, critTriggerLayers)
};

// Layers of electricity that heal and strengthen the hero, and strike around it.
class EnhanceSkillThunder : public EnhanceSkillBase<EnhanceSkillThunderData> {
 public:
  std::string SkillWeaponName_Aoe = "SkillWeapon_ThunderAoe";
  RECORD_OF(EnhanceSkillThunder, EnhanceSkillBase, SkillWeaponName_Aoe)

  void InitSkill() override {
    m_currentThunderLayers = m_electricityParticleEntityId = m_pendingAoeTriggers = 0;
    EnhanceSkillBase::InitSkill();
    if (!Owner()) return;
    OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnParalysisTriggered(*buff); });
    OnHurtEvent.Add(this, [this](DamageInfo* const& hit) { OnThunderCritTriggered(*hit); });
  }
  void RemoveSkill() override {
    ClearThunderLayers();
    EnhanceSkillBase::RemoveSkill();
  }
  void BattleWaveStart() override {
    EnhanceSkillBase::BattleWaveStart();
    const int effect = std::exchange(m_electricityParticleEntityId, 0);  // it stays until the next clearing
    ClearThunderLayers();
    m_electricityParticleEntityId = effect;
  }
  int GetCurrentThunderLayers() const { return m_currentThunderLayers; }
  int GetMaxThunderLayers() const { return SkillData.maxThunderLayers; }  // without those of a contract
  float GetRemainingDuration() const { return m_remainingDuration; }

  // For developers.
  void TestAddThunderLayers() { AddThunderLayers(2); }
  void TestClearThunderLayers() { ClearThunderLayers(); }
  void TestRemoveThunderLayers() { RemoveThunderLayers(1); }
  void TestTriggerAoe() { TriggerAoeEffect(); }

  // Many gains in one frame are one strike.
  void LateUpdate() override {
    const int strikes = std::exchange(m_pendingAoeTriggers, 0);
    if (strikes == 0 || !BattleHero() || !AttachedWeapon()) return;
    Set(*AttachedWeapon(), AttributeType::dmgRatio, SkillData.aoeDmgRatio * static_cast<float>(strikes));
    FireFrom(AttachedWeapon(), BattleHero()->FootPos());
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName_Aoe}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, AttributeType::dmgRatio, SkillData.aoeDmgRatio);
    Set(weapon, AttributeType::explosionRadius, SkillData.aoeExplosionRadius);
  }

 private:
  static bool IsElectric() {
    return IContractController::Current && IContractController::Current->IsContractActive(ContractType::Electric);
  }
  void OnParalysisTriggered(const BuffBase& buff) {
    if (SkillData.enableParalysisTrigger && dynamic_cast<const BuffThunder*>(&buff) &&
        RollSkillChance(SkillData.paralysisTriggerChance) && LivingHero())
      AddThunderLayers(SkillData.paralysisTriggerLayers);
  }
  void OnThunderCritTriggered(const DamageInfo& hit) {
    const bool isThunder = Contains(hit.ElementType, ElementType::Thunder);
    if (SkillData.enableCritTrigger && hit.IsCritical && isThunder && hit.Attacker &&
        hit.Attacker->campType == CampType::Defender && RollSkillChance(SkillData.critTriggerChance) && LivingHero())
      AddThunderLayers(SkillData.critTriggerLayers);
  }

  void AddThunderLayers(int count) {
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
  void TriggerAoeEffect() { m_pendingAoeTriggers++; }
  void RemoveThunderLayers(int count) {
    if (count <= 0) return;
    m_currentThunderLayers = std::max(m_currentThunderLayers - count, 0);
    if (m_currentThunderLayers > 0) return UpdateBonuses();
    restoring.Cancel();
    Withdraw();
  }
  void ClearThunderLayers() {
    m_currentThunderLayers = 0;
    m_remainingDuration = 0;
    restoring.Cancel();
    Withdraw();
    if (const int id = std::exchange(m_electricityParticleEntityId, 0)) EntityParticleLoop::HideParticle(id);
  }

  // Heals once a second; the layers end with it.
  Task<> HealthRestoreLoop() {
    co_await CancelWith(&restoring);
    while (m_remainingDuration > 0) {
      co_await Delay(1);
      if (BattleHero())
        BattleHero()->HpAddRatio(SkillData.healthRestorePercentPerSecond * static_cast<float>(m_currentThunderLayers));
      m_remainingDuration -= 1;
    }
    ClearThunderLayers();
  }

  void UpdateBonuses() {
    const auto layers = static_cast<float>(m_currentThunderLayers);
    Withdraw();
    if (SkillData.enableCritDamageBonus)
      Apply(AttributeType::critDmgRatio, AlgorithmType::plus, SkillData.critDamageBonusPerLayer * layers, SourceText());
    if (SkillData.enableThunderDamageBonus)
      Apply(AttributeType::thunderDmgRatio, AlgorithmType::plus, SkillData.thunderDamageBonusPerLayer * layers,
            SourceText());
  }

  int m_currentThunderLayers = 0;
  float m_remainingDuration = 0;  // seconds
  int m_electricityParticleEntityId = 0, m_pendingAoeTriggers = 0;
  Cancellation restoring;
};
