#pragma once
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/battle/skills/EnhanceSkill.h"

struct EnhanceSkillWindData : UpgradeSkillDataBase {
  int maxStack = 0;              // of the breeze
  bool enableWindField = false;  // a breeze after each wind skill
  int windFieldStack = 0;
  bool enableVortex = false;  // and when an enemy is caught by the wind
  int vortexStack = 0;
  float vortexTriggerChance = 0;
  float searchRadius = 0;           // metres around the hero
  bool enableRevivingWind = false;  // it heals, too
  float hpRecoveryRatio = 0;        // for each stack
  RECORD_OF(EnhanceSkillWindData, UpgradeSkillDataBase, maxStack, enableWindField, windFieldStack, enableVortex,
            vortexStack, vortexTriggerChance, searchRadius, enableRevivingWind, hpRecoveryRatio)
};

// A breeze that speeds up the attacks of all armed allies around the hero.
class EnhanceSkillWind : public EnhanceSkillBase<EnhanceSkillWindData> {
 public:
  void InitSkill() override {
    EnhanceSkillBase::InitSkill();
    ::AfterSkillRelease.Add(this, [this](Skill* const& skill) {
      if (SkillData.enableWindField && IsSkillOfElement(*skill, ElementEntityTypeTag::Wind))
        TriggerBreeze(SkillData.windFieldStack);
    });
    ::OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnBuffAddEvent(*buff); });
  }
  void Test() { TriggerBreeze(1); }  // for developers

 private:
  void OnBuffAddEvent(const BuffBase& buff) {
    if (SkillData.enableVortex && dynamic_cast<const BuffWind*>(&buff) && buff.Actor &&
        buff.Actor->campType == CampType::Attacker && RollSkillChance(SkillData.vortexTriggerChance))
      TriggerBreeze(SkillData.vortexStack);
  }
  void TriggerBreeze(int stack) {
    const EntityTargetable* hero = LivingHero();
    if (!hero) return;
    const Vec3 place = hero->FootPos();
    EntityParticleOnce::CreateParticle("fx_loop_debuff_wind", place, {}, SkillData.searchRadius);  // modelled 2 m wide
    EntityTargetable* near[100];
    const int count = EntityTargetable::Near(place, SkillData.searchRadius, near, CampType::Defender);
    for (int i = 0; i < count; i++) {
      EntityTargetable& ally = *near[i];
      if (!ally.AttachedWeapon || !ally.BuffLogic) continue;
      ally.BuffLogic->AddBuff("Breeze", Owner(), BreezeData{SkillData.maxStack, stack});
      if (SkillData.enableRevivingWind) ally.HpAddRatio(SkillData.hpRecoveryRatio * static_cast<float>(stack));
    }
  }
};
