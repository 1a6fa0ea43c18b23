#pragma once
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/skills/EnhanceSkill.h"

struct EnhanceSkillWaterData : UpgradeSkillDataBase {
  int maxCountercurrentLayers = 0;
  float damageReductionPercent = 0, healthRestorePercent = 0;  // for each layer that is spent, 0 to 1
  float aimingDmgRatio = 0;                                    // of the counterattack
  bool enableWetTrigger = false;                               // layers when an actor gets wet
  float wetTriggerChance = 0;
  int wetTriggerLayers = 0;
  bool enableHealthRestore = false, enableWaterSkillTrigger = false;
  int waterSkillTriggerLayers = 0;
  RECORD_OF(EnhanceSkillWaterData, UpgradeSkillDataBase, maxCountercurrentLayers, damageReductionPercent,
            healthRestorePercent, aimingDmgRatio, enableWetTrigger, wetTriggerChance, wetTriggerLayers,
            enableHealthRestore, enableWaterSkillTrigger, waterSkillTriggerLayers)
};

// Layers of water around the hero. Each softens a hit and strikes back.
class EnhanceSkillWater : public EnhanceSkillBase<EnhanceSkillWaterData> {
 public:
  std::string SkillWeaponName_Aiming = "SkillWeapon_WaterCounterattack";
  RECORD_OF(EnhanceSkillWater, EnhanceSkillBase, SkillWeaponName_Aiming)

  void InitSkill() override {
    m_currentCountercurrentLayers = m_waterShieldParticleEntityId = 0;
    m_isProcessingDamage = false;
    EnhanceSkillBase::InitSkill();
    if (!StateInfo()) return;
    StateInfo()->OnBeHittedCallback.Add(this, [this](DamageInfo* const& hit) { OnPlayerHurt(*hit); });
    OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnWetEffectTriggered(*buff); });
    AfterSkillRelease.Add(this, [this](Skill* const& skill) { OnWaterSkillReleased(*skill); });
  }
  void RemoveSkill() override {
    RemoveWaterShieldEffect();
    EnhanceSkillBase::RemoveSkill();
  }
  void BattleWaveStart() override {
    EnhanceSkillBase::BattleWaveStart();
    m_currentCountercurrentLayers = 0;
  }
  int GetCurrentCountercurrentLayers() const { return m_currentCountercurrentLayers; }
  int GetMaxCountercurrentLayers() const { return SkillData.maxCountercurrentLayers; }

  // For developers.
  void TestAddCountercurrentLayers() { AddCountercurrentLayers(1); }
  void TestConsumeCountercurrentLayers() { ConsumeCountercurrentLayer(); }
  void TestBulletCounterattack() {
    const auto& enemies = BattleControl::Instance->EnemyDicts();
    if (enemies.empty()) return;
    auto hit = DamageInfo::Create(nullptr, BattleHero());
    hit->Attacker = enemies.begin()->second;
    ReleaseBulletCounterattack(*hit);
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName_Aiming}; }
  void SetUpWeapon(size_t, Weapon& weapon) override { Set(weapon, AttributeType::dmgRatio, SkillData.aimingDmgRatio); }

 private:
  void OnWetEffectTriggered(const BuffBase& buff) {
    if (SkillData.enableWetTrigger && dynamic_cast<const BuffWater*>(&buff) &&
        RollSkillChance(SkillData.wetTriggerChance) && LivingHero())
      AddCountercurrentLayers(SkillData.wetTriggerLayers);
  }
  void OnWaterSkillReleased(const Skill& skill) {
    if (SkillData.enableWaterSkillTrigger && LivingHero() && IsSkillOfElement(skill, ElementEntityTypeTag::Water))
      AddCountercurrentLayers(SkillData.waterSkillTriggerLayers);
  }
  void AddCountercurrentLayers(int count) {
    const int before = m_currentCountercurrentLayers;
    m_currentCountercurrentLayers = std::min(before + count, SkillData.maxCountercurrentLayers);
    if (m_currentCountercurrentLayers == before) return;
    ShowNumber(GetNode().WorldPosition(), DamageType::WaterShield, count);
    if (before == 0 && !m_waterShieldParticleEntityId)
      m_waterShieldParticleEntityId =
          EntityParticleLoop::CreateParticleAndAttach("skill_WaterShield_hold", {}, 1, *this);
  }
  void RemoveWaterShieldEffect() {
    if (const int id = std::exchange(m_waterShieldParticleEntityId, 0)) EntityParticleLoop::HideParticle(id);
  }

  // Hits that this causes in turn are ignored.
  void OnPlayerHurt(DamageInfo& hit) {
    if (hit.Targetter != BattleHero() || !hit.Attacker || hit.Attacker->campType == CampType::Defender) return;
    if (m_currentCountercurrentLayers <= 0 || m_isProcessingDamage) return;
    m_isProcessingDamage = true;
    ConsumeCountercurrentLayer();
    hit.Damage = CeilToInt((1 - SkillData.damageReductionPercent) * static_cast<float>(hit.Damage));
    ReleaseBulletCounterattack(hit);
    if (SkillData.enableHealthRestore && BattleHero()) BattleHero()->HpAddRatio(SkillData.healthRestorePercent);
    m_isProcessingDamage = false;
  }
  void ConsumeCountercurrentLayer() {
    if (m_currentCountercurrentLayers > 0 && --m_currentCountercurrentLayers == 0) RemoveWaterShieldEffect();
  }
  void ReleaseBulletCounterattack(const DamageInfo& hit) {
    if (hit.Attacker && BattleHero()) CreateAimingBullet(*hit.Attacker);
  }
  void CreateAimingBullet(const EntityTargetable& target) {
    Raise(AttachedWeapon());
    Fire(AttachedWeapon(), &target);
  }

  int m_currentCountercurrentLayers = 0;
  bool m_isProcessingDamage = false;
  int m_waterShieldParticleEntityId = 0;
};
