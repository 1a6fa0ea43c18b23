#include "base/Random.h"
#include "engine/navigation/Walkers.h"
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

struct SeaMineData : UpgradeSkillDataBase {
  float intervalTime = 0, lifeTime = 0;  // seconds from drop to drop, and of a mine
  float dmgRatio = 0;
  int mineCount = 0;
  bool switchPull = false;  // they draw enemies in
  float explosionRadius = 0;
  bool switchExplosion = false;  // and explode in the end
  float explosionDmgRatio = 0;
  RECORD_OF(SeaMineData, UpgradeSkillDataBase, intervalTime, lifeTime, dmgRatio, mineCount, switchPull, explosionRadius,
            switchExplosion, explosionDmgRatio)
};

// Drops mines at the hero's feet and around it.
class SkillSeaMine : public AutoSkillBase<SeaMineData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_SeaMine", SkillWeapon_Explosion = "SkillWeapon_SeaMine_Explosion";
  float randomBulletRadius = 5;  // metres around the hero, for all but the first
  RECORD_OF(SkillSeaMine, UpgradeSkill, SkillWeaponName, SkillWeapon_Explosion, randomBulletRadius)

  void InitSkill() override {
    AutoSkillBase::InitSkill();
    constexpr float FirstDrop = 3;  // seconds
    leftTriggerInterval = FirstDrop;
  }
  void AutoSkillRelease() override {
    const EntityTargetable* hero = BattleHero();
    if (!hero) return;
    const Vec3 place = hero->FootPos();
    UseSkill();
    for (int i = 1; i < SkillData.mineCount; i++)
      UseSkillAtPos(place + Util::EngineRandom.InsideUnitCircle(randomBulletRadius));
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    AutoSkillRelease();
    return true;
  }
  void UseSkill() override {
    SkillBase::UseSkill();
    constexpr float AboveGround = 0.02f;
    if (Drop(BattleHero()->FootPos() + Vec3{0, AboveGround, 0})) AfterSkillTrigger();
  }
  void UseSkillAtPos(Vec3 position) override {
    SkillBase::UseSkillAtPos(position);
    constexpr float Farthest = 5;
    const std::optional<Vec3> ground = SceneNavigation::Ground().Nearest(position, Farthest);
    if (!ground) Log::Warning("在指定距离内未找到合法的导航网格位置。");
    Drop(ground.value_or(position));
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeapon_Explosion}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    if (index == 1) {
      Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
      return Set(weapon, dmgRatio, ScaledExplosion(SkillData.explosionDmgRatio));
    }
    Set(weapon, bulletRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, lifeTime, SkillData.lifeTime);
    weapon.customAttributeDict.Set("switchPull", SkillData.switchPull ? 1.f : 0.f);
  }

 private:
  bool Drop(Vec3 position) {
    if (!FireFrom(AttachedWeapon(), position)) return false;
    leftTriggerInterval = SkillData.intervalTime;
    if (SkillData.switchExplosion) Explosion(GetWeapon(1), position, SkillData.lifeTime);
    return true;
  }
  // A mine that lies there explodes, also when the skill has gone.
  static Task<> Explosion(Ref<Weapon> weapon, Vec3 position, float seconds) {
    co_await Delay(seconds);
    FireFrom(weapon.Get(), position);
  }
};
REGISTER(Component, SkillSeaMine);
}  // namespace
