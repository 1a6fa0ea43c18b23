#pragma once
#include "game/battle/skills/EnhanceSkill.h"

class BuffBase;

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
  void InitSkill() override;
  void Test() { TriggerBreeze(1); }  // for developers

 private:
  void OnBuffAddEvent(const BuffBase& buff);
  void TriggerBreeze(int stack);
};
