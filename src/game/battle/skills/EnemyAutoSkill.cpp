#include "engine/Node.h"
#include "game/battle/skills/UpgradeSkill.h"
#include "game/battle/weapons/MeleeWeapon.h"

namespace {
// Every few seconds a weapon comes down where the hero stands. Its numbers do not depend on the level of its affix.
class EnemyAutoSkill : public UpgradeSkillBase<UpgradeSkillDataBase>, public IAutoSkill {
 public:
  float intervalTime = 10;    // seconds
  float dmgByHpRatio = 0.1f;  // of the victim's health
  std::string SkillWeaponName = "EndlessTrapWeapon_Motherfoot";
  RECORD_OF(EnemyAutoSkill, UpgradeSkill, intervalTime, dmgByHpRatio, SkillWeaponName)

  void InitLogicTag() override {}
  void InitSkill() override {
    UpgradeSkillBase::InitSkill();
    leftTriggerInterval = intervalTime;
    BattleEntityWeaponBase::CreateSkillWeapon<BattleEntityEnemyMeleeWeaponBase>(
        SkillWeaponName, nullptr, [this, life = Ref<EnemyAutoSkill>(this)](BattleEntityEnemyMeleeWeaponBase& weapon) {
          if (!life) return GameEntities().HideEntity(&weapon);
          weapon.customAttributeDict.Set("dmgByHpRatio", dmgByHpRatio);
          enemyStageTrapWeapon = &weapon;
        });
  }
  void RemoveSkill() override {
    GameEntities().HideEntity(enemyStageTrapWeapon.Get());
    UpgradeSkillBase::RemoveSkill();
  }
  void RefreshSkillData() override {}
  bool CanUseSkill() override { return UpgradeSkillBase::CanUseSkill() && leftTriggerInterval <= 0; }
  void UpdateSkill(float elapsed) override {
    UpgradeSkillBase::UpdateSkill(elapsed);
    if (CanUseSkill()) AutoSkillRelease();
  }
  void AutoSkillRelease() override {
    const EntityTargetable* hero = BattleHero();
    if (!enemyStageTrapWeapon || !hero) return;
    enemyStageTrapWeapon->GetNode().SetWorldPosition(hero->FootPos());
    enemyStageTrapWeapon->AttackBySkill();
    leftTriggerInterval = intervalTime;
  }
  bool ExtraSkillRelease(DamageInfo*) override { return false; }

 private:
  Ref<BattleEntityEnemyMeleeWeaponBase> enemyStageTrapWeapon;
};
REGISTER(Component, EnemyAutoSkill);
}  // namespace
