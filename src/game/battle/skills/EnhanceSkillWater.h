#pragma once
#include "game/battle/skills/EnhanceSkill.h"

class BuffBase;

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

  int GetCurrentCountercurrentLayers() const { return m_currentCountercurrentLayers; }
  int GetMaxCountercurrentLayers() const { return SkillData.maxCountercurrentLayers; }

  // For developers.
  void TestAddCountercurrentLayers() { AddCountercurrentLayers(1); }
  void TestConsumeCountercurrentLayers() { ConsumeCountercurrentLayer(); }
  void TestBulletCounterattack();

  void InitSkill() override;
  void RemoveSkill() override;
  void BattleWaveStart() override;

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName_Aiming}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override;

 private:
  void OnWetEffectTriggered(const BuffBase& buff);
  void OnWaterSkillReleased(const Skill& skill);
  void AddCountercurrentLayers(int count);
  void ConsumeCountercurrentLayer();
  void RemoveWaterShieldEffect();
  void OnPlayerHurt(DamageInfo& hit);
  void ReleaseBulletCounterattack(const DamageInfo& hit);
  void CreateAimingBullet(const EntityTargetable& target);

  int m_currentCountercurrentLayers = 0;
  bool m_isProcessingDamage = false;
  int m_waterShieldParticleEntityId = 0;
};
