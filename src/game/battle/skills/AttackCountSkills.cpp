// Skills that fire at their owner's target on every nth attack of its weapon.
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

// ---- Air that hits, and later follows

struct AirMassDataBase : AttackCountDataBase {
  float dmgRatio = 0, bulletRadius = 0;
  bool enableFollow = false;
  RECORD_OF(AirMassDataBase, AttackCountDataBase, dmgRatio, bulletRadius, enableFollow)
};
class SkillAirMass : public AttackCountSkillBase<AirMassDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_AirMass", SkillWeaponName_Follow = "SkillWeapon_AirMass_Follow";
  RECORD_OF(SkillAirMass, UpgradeSkill, SkillWeaponName, SkillWeaponName_Follow)

  void AttackCountSkillRelease() override { FireAtOwnersTarget(GetWeapon(SkillData.enableFollow ? 1 : 0)); }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName_Follow}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, bulletRadius, SkillData.bulletRadius);
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
  }
};
REGISTER(Component, SkillAirMass);

// ---- A thrown bomb, which may leave the ground burning

struct FireBombDataBase : AttackCountDataBase {
  float dmgRatio = 0, explosionRadius = 0;
  bool dotEnable = false;
  RECORD_OF(FireBombDataBase, AttackCountDataBase, dmgRatio, explosionRadius, dotEnable)
};
class SkillFireBomb : public AttackCountSkillBase<FireBombDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_FireBomb", SkillWeapon_FrameArea = "SkillWeapon_FireBomb_FlameArea";
  float frameAreaRadius = 3, frameDmgRatio = 0.1f;  // of the burning ground
  RECORD_OF(SkillFireBomb, UpgradeSkill, SkillWeaponName, SkillWeapon_FrameArea, frameAreaRadius, frameDmgRatio)

  void AttackCountSkillRelease() override { FireAtOwnersTarget(AttachedWeapon()); }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeapon_FrameArea}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    if (index == 1) {
      Set(weapon, bulletRadius, frameAreaRadius);
      return Set(weapon, dmgRatio, Scaled(frameDmgRatio));
    }
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    weapon.OnBulletDisable.Remove<&SkillFireBomb::OnBulletDisable>(this);
    weapon.OnBulletDisable.Add<&SkillFireBomb::OnBulletDisable>(this);
  }

 private:
  void OnBulletDisable(const Vec3& position) {
    if (!SkillData.dotEnable) return;
    constexpr float Deepest = 100;
    const QueryHit below =
        Physics::World().Raycast(position, {0, -1, 0}, Deepest, {MaskOf(static_cast<int>(Layer::ground))});
    FireFrom(GetWeapon(1), below ? below.point : position);
  }
};
REGISTER(Component, SkillFireBomb);

// ---- A stack of plates

struct GlassSheetDataBase : AttackCountDataBase {
  float dmgRatio = 0, explosionRadius = 0;
  int clipNumber = 0, pierceNumber = 0;
  RECORD_OF(GlassSheetDataBase, AttackCountDataBase, dmgRatio, explosionRadius, clipNumber, pierceNumber)
};
class SkillGlassSheet : public AttackCountSkillBase<GlassSheetDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_GlassSheet";
  RECORD_OF(SkillGlassSheet, UpgradeSkill, SkillWeaponName)

  void AttackCountSkillRelease() override { FireAtOwnersTarget(AttachedWeapon()); }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
    Set(weapon, clipNumber, static_cast<float>(SkillData.clipNumber));
  }
};
REGISTER(Component, SkillGlassSheet);

// ---- A gush of water over part of a circle

struct WaterGunDataBase : AttackCountDataBase {
  float dmgRatio = 0;
  int impact = 0;
  float arcAngle = 0, radius = 0;  // degrees, metres
  RECORD_OF(WaterGunDataBase, AttackCountDataBase, dmgRatio, impact, arcAngle, radius)
};
class SkillWaterGun : public AttackCountSkillBase<WaterGunDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_WaterGun";
  RECORD_OF(SkillWaterGun, UpgradeSkill, SkillWeaponName)

  void AttackCountSkillRelease() override {
    if (Owner() && FireTowards(AttachedWeapon(), Owner()->currentTarget.Get(), Aim::AtFeet)) AfterSkillTrigger();
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, bulletRadius, SkillData.radius);
    Set(weapon, impact, static_cast<float>(SkillData.impact));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    weapon.customAttributeDict.Set("arcAngle", SkillData.arcAngle);
  }
};
REGISTER(Component, SkillWaterGun);

// ---- A sharp whistle

struct WhistleDataBase : AttackCountDataBase {
  float dmgRatio = 0, explosionRadius = 0, pierceDmgRatio = 0;
  int pierceNumber = 0;
  RECORD_OF(WhistleDataBase, AttackCountDataBase, dmgRatio, explosionRadius, pierceDmgRatio, pierceNumber)
};
class SkillWhistle : public AttackCountSkillBase<WhistleDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Whistle";
  RECORD_OF(SkillWhistle, UpgradeSkill, SkillWeaponName)

  void AttackCountSkillRelease() override { FireAtOwnersTarget(AttachedWeapon()); }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
    Set(weapon, pierceDmgRatio, SkillData.pierceDmgRatio);
  }
};
REGISTER(Component, SkillWhistle);
}  // namespace
