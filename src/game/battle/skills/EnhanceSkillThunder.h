#pragma once
#include "game/battle/skills/EnhanceSkill.h"

class BuffBase;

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

  int GetCurrentThunderLayers() const { return m_currentThunderLayers; }
  int GetMaxThunderLayers() const { return SkillData.maxThunderLayers; }  // without those of a contract
  float GetRemainingDuration() const { return m_remainingDuration; }

  // For developers.
  void TestAddThunderLayers() { AddThunderLayers(2); }
  void TestClearThunderLayers() { ClearThunderLayers(); }
  void TestRemoveThunderLayers() { RemoveThunderLayers(1); }
  void TestTriggerAoe() { TriggerAoeEffect(); }

  void InitSkill() override;
  void RemoveSkill() override;
  void BattleWaveStart() override;
  void LateUpdate() override;

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName_Aoe}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override;

 private:
  void OnParalysisTriggered(const BuffBase& buff);
  void OnThunderCritTriggered(const DamageInfo& hit);
  void AddThunderLayers(int count);
  void RemoveThunderLayers(int count);
  void ClearThunderLayers();
  void TriggerAoeEffect() { m_pendingAoeTriggers++; }
  Task<> HealthRestoreLoop();
  void UpdateBonuses();

  int m_currentThunderLayers = 0;
  float m_remainingDuration = 0;  // seconds
  int m_electricityParticleEntityId = 0, m_pendingAoeTriggers = 0;
  Cancellation restoring;
};
