// Skills triggered by hits that their owner deals or takes, as their affix says.
#include "base/Random.h"
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

// The other actor of a hit that the owner has dealt or taken.
EntityTargetable* Victim(const DamageInfo& hit, const EntityTargetable* owner) {
  return hit.Targetter == owner ? hit.Attacker.Get() : hit.Targetter.Get();
}

struct PassiveData : UpgradeSkillDataBase {
  float triggerInterval = 0;  // seconds
  float triggerChance = 0;    // 0 to 1
  float dmgRatio = 0;
  RECORD_OF(PassiveData, UpgradeSkillDataBase, triggerInterval, triggerChance, dmgRatio)
};

// Flies from the owner to the victim.
template <class T>
class ThrownSkill : public PassiveSkillBase<T> {
 public:
  void PassiveSkillRelease(DamageInfo* hit) override {
    this->currentTarget = Victim(*hit, this->Owner());
    UseSkill();
  }
  void UseSkill() override {
    SkillBase::UseSkill();
    SkillBase::Weapon* weapon = ChooseWeapon();
    this->Raise(weapon);
    if (!this->Fire(weapon, this->currentTarget.Get())) return;
    AlsoFire();
    this->AfterSkillTrigger();
    this->leftTriggerInterval = this->SkillData.triggerInterval;
  }

 protected:
  bool IsIntervalScaled() const override { return true; }
  virtual SkillBase::Weapon* ChooseWeapon() { return this->AttachedWeapon(); }
  virtual void AlsoFire() {}
};

// Happens where the victim is.
template <class T>
class PlacedSkill : public PassiveSkillBase<T> {
 public:
  void PassiveSkillRelease(DamageInfo* hit) override {
    if (const EntityTargetable* victim = Victim(*hit, this->Owner())) UseSkillAtPos(victim->TargetPos());
  }
  void UseSkillAtPos(Vec3 position) override {
    SkillBase::UseSkillAtPos(position);
    if (!this->FireFrom(ChooseWeapon(), position)) return;
    this->leftTriggerInterval = this->SkillData.triggerInterval;
    this->AfterSkillTrigger();
  }

 protected:
  virtual SkillBase::Weapon* ChooseWeapon() { return this->AttachedWeapon(); }
};

// ---- A burning match

struct JavalinData : PassiveData {
  bool dotEnable = false;
  float impact = 0;
  RECORD_OF(JavalinData, PassiveData, dotEnable, impact)
};
class SkillJavelin : public ThrownSkill<JavalinData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Javelin", SkillWeapon_FrameArea = "SkillWeapon_Javelin_FlameArea";
  float frameDmgRatio = 0.1f;  // of the fire that comes with it
  RECORD_OF(SkillJavelin, UpgradeSkill, SkillWeaponName, SkillWeapon_FrameArea, frameDmgRatio)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeapon_FrameArea}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    if (index == 1) return Set(weapon, dmgRatio, Scaled(frameDmgRatio));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, impact, SkillData.impact);
  }
  void AlsoFire() override {
    if (!SkillData.dotEnable) return;
    Raise(GetWeapon(1));
    Fire(GetWeapon(1), currentTarget.Get());
  }
};
REGISTER(Component, SkillJavelin);

// ---- Lightning on the victim and on others around it

struct LightningStrikeData : PassiveData {
  bool switchMagnetExplode = false;  // enemies killed by a strike explode
  int lightningStrikeCount = 0;
  float explosionRadius = 0;
  RECORD_OF(LightningStrikeData, PassiveData, switchMagnetExplode, lightningStrikeCount, explosionRadius)
};
class SkillLightningStrike : public PlacedSkill<LightningStrikeData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_LightningStrike",
              SkillWeaponName_Magnet = "SkillWeapon_LightningStrike_Magnet";
  RECORD_OF(SkillLightningStrike, UpgradeSkill, SkillWeaponName, SkillWeaponName_Magnet)

  void InitSkill() override {
    PlacedSkill::InitSkill();
    OnDeadEvent.Add(this, [this](DamageInfo* const& hit) { OnEnemyDead(*hit); });
  }
  void UseSkillAtPos(Vec3 position) override {
    PlacedSkill::UseSkillAtPos(position);
    if (SkillData.lightningStrikeCount < 2) return;
    SearchTarget();
    Util::Random.Shuffle(allTargets);
    const auto others = allTargets;  // a strike may end the skill or search again
    for (size_t i = 0; i + 1 < static_cast<size_t>(SkillData.lightningStrikeCount); i++)
      FireFrom(AttachedWeapon(), i < others.size() && others[i] ? others[i]->FootPos() : position);
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName_Magnet}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
  }

 private:
  void OnEnemyDead(const DamageInfo& hit) {
    if (SkillData.switchMagnetExplode && AttachedWeapon() && hit.attackWeapon == AttachedWeapon() && hit.Targetter)
      FireFrom(GetWeapon(1), hit.Targetter->FootPos());
  }
};
REGISTER(Component, SkillLightningStrike);

// ---- A wave of tea from the owner, without a cool-down

struct RippleData : PassiveData {
  int impact = 0;
  float arcAngle = 0, radius = 0;  // degrees, metres
  RECORD_OF(RippleData, PassiveData, impact, arcAngle, radius)
};
class SkillRipple : public PlacedSkill<RippleData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Ripple";
  RECORD_OF(SkillRipple, UpgradeSkill, SkillWeaponName)

  void PassiveSkillRelease(DamageInfo* hit) override {
    currentTarget = Victim(*hit, Owner());
    Raise(AttachedWeapon());
    if (FireTowards(AttachedWeapon(), currentTarget.Get())) AfterSkillTrigger();
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, bulletRadius, SkillData.radius);
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, impact, static_cast<float>(SkillData.impact));
    weapon.customAttributeDict.Set("arcAngle", SkillData.arcAngle);
  }
};
REGISTER(Component, SkillRipple);

// ---- A wheel that stays and cuts, or follows enemies

struct SawBladeData : PassiveData {
  bool followEnable = false;
  float lifeTime = 0;  // seconds
  RECORD_OF(SawBladeData, PassiveData, followEnable, lifeTime)
};
class SkillSawBlade : public PlacedSkill<SawBladeData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_SawBlade", SkillWeaponName_Follow = "SkillWeapon_SawBlade_Follow";
  RECORD_OF(SkillSawBlade, UpgradeSkill, SkillWeaponName, SkillWeaponName_Follow)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName_Follow}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, lifeTime, SkillData.lifeTime);
  }
  Weapon* ChooseWeapon() override { return GetWeapon(SkillData.followEnable ? 1 : 0); }
};
REGISTER(Component, SkillSawBlade);

// ---- Forks and knives, some of them very sharp

struct ThrowKnifeData : PassiveData {
  int pierceNumber = 0;
  float superChance = 0, minDmgRatio = 0, maxDmgRatio = 0;
  RECORD_OF(ThrowKnifeData, PassiveData, pierceNumber, superChance, minDmgRatio, maxDmgRatio)
};
class SkillThrowKnife : public ThrownSkill<ThrowKnifeData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_ThrowKnife";
  RECORD_OF(SkillThrowKnife, UpgradeSkill, SkillWeaponName)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
    weapon.customAttributeDict.Set("superChance", SkillData.superChance);
    weapon.customAttributeDict.Set("minDmgRatio", SkillData.minDmgRatio);
    weapon.customAttributeDict.Set("maxDmgRatio", SkillData.maxDmgRatio);
  }
};
REGISTER(Component, SkillThrowKnife);

// ---- A ball of wind, later one that bursts

struct WindBallData : PassiveData {
  int pierceNumber = 0;
  bool switchExplosion = false;
  float explosionRadius = 0;
  RECORD_OF(WindBallData, PassiveData, pierceNumber, switchExplosion, explosionRadius)
};
class SkillWindBall : public ThrownSkill<WindBallData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_WindBall", SkillWeaponName_Explosion = "SkillWeapon_WindBall_Explosion";
  RECORD_OF(SkillWindBall, UpgradeSkill, SkillWeaponName, SkillWeaponName_Explosion)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName_Explosion}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
    if (index == 1) Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
  }
  Weapon* ChooseWeapon() override { return GetWeapon(SkillData.switchExplosion ? 1 : 0); }
};
REGISTER(Component, SkillWindBall);

// ---- A storm on the victim

struct WindStormData : PassiveData {
  float explosionRadius = 0, impact = 0;
  RECORD_OF(WindStormData, PassiveData, explosionRadius, impact)
};
class SkillWindStorm : public PlacedSkill<WindStormData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_WindStorm";
  RECORD_OF(SkillWindStorm, UpgradeSkill, SkillWeaponName)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, impact, SkillData.impact);
  }
};
REGISTER(Component, SkillWindStorm);
}  // namespace
