#include "game/battle/skills/EnhanceSkillWind.h"

#include "game/battle/buffs/BuffBase.h"
#include "game/battle/effects/EntityParticle.h"

REGISTER(Component, EnhanceSkillWind);

void EnhanceSkillWind::InitSkill() {
  EnhanceSkillBase::InitSkill();
  ::AfterSkillRelease.Add(this, [this](Skill* const& skill) {
    if (SkillData.enableWindField && IsSkillOfElement(*skill, ElementEntityTypeTag::Wind))
      TriggerBreeze(SkillData.windFieldStack);
  });
  ::OnBuffAddEvent.Add(this, [this](BuffBase* const& buff) { OnBuffAddEvent(*buff); });
}

void EnhanceSkillWind::OnBuffAddEvent(const BuffBase& buff) {
  if (SkillData.enableVortex && dynamic_cast<const BuffWind*>(&buff) && buff.Actor &&
      buff.Actor->campType == CampType::Attacker && RollSkillChance(SkillData.vortexTriggerChance))
    TriggerBreeze(SkillData.vortexStack);
}

void EnhanceSkillWind::TriggerBreeze(int stack) {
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
