// Skills that look for an enemy whenever their cool-down is over, and fire at it.
#include "base/Random.h"
#include "engine/Node.h"
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

template <class T>
class AimedAutoSkill : public AutoSkillBase<T> {
 public:
  bool CanUseSkill() override {
    if (!AutoSkillBase<T>::CanUseSkill()) return false;
    this->SearchTarget();
    if (this->currentTarget) return true;
    constexpr float NextLook = 0.1f;  // seconds
    this->leftTriggerInterval = NextLook;
    return false;
  }
  void AutoSkillRelease() override {  // other skills may call it at any time
    if (!this->currentTarget) this->SearchTarget();
    if (this->currentTarget) UseSkill();
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    this->SearchTarget();
    if (!this->currentTarget) return false;
    AutoSkillRelease();
    return true;
  }
  void UseSkill() override {
    SkillBase::UseSkill();
    SkillBase::Weapon* weapon = ChooseWeapon();
    this->Raise(weapon);
    if (!Shoot(weapon)) return;
    this->AfterSkillTrigger();
    this->leftTriggerInterval = this->SkillData.intervalTime;
  }

 protected:
  virtual SkillBase::Weapon* ChooseWeapon() { return this->AttachedWeapon(); }
  virtual bool Shoot(SkillBase::Weapon* weapon) { return this->Fire(weapon, this->currentTarget.Get()); }
};

// ---- Knives that follow an enemy

struct FlyingSwordData : UpgradeSkillDataBase {
  float intervalTime = 0;  // seconds
  int clipNumber = 0;
  float dmgRatio = 0;
  int pierceNumber = 0;
  RECORD_OF(FlyingSwordData, UpgradeSkillDataBase, intervalTime, clipNumber, dmgRatio, pierceNumber)
};
class SkillFlyingSword : public AimedAutoSkill<FlyingSwordData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_FlyingSword";
  RECORD_OF(SkillFlyingSword, UpgradeSkill, SkillWeaponName)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, clipNumber, static_cast<float>(SkillData.clipNumber));
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
  }
};
REGISTER(Component, SkillFlyingSword);

// ---- Lightning from one enemy to the next

struct LightningChainData : UpgradeSkillDataBase {
  float intervalTime = 0, dmgRatio = 0;
  int pierceNumber = 0;
  Unread<bool> switchTower;
  RECORD_OF(LightningChainData, UpgradeSkillDataBase, intervalTime, dmgRatio, pierceNumber, switchTower)
};
class SkillLightningChain : public AimedAutoSkill<LightningChainData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_LightningChain";
  RECORD_OF(SkillLightningChain, UpgradeSkill, SkillWeaponName)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, pierceNumber, static_cast<float>(SkillData.pierceNumber));
  }
};
REGISTER(Component, SkillLightningChain);

// ---- Stories, which may learn an element

struct MagicData : UpgradeSkillDataBase {
  float intervalTime = 0;
  int clipNumber = 0;
  std::optional<std::string> damageType;  // the end of a weapon's name: Fire
  float dmgRatio = 0;
  RECORD_OF(MagicData, UpgradeSkillDataBase, intervalTime, clipNumber, damageType, dmgRatio)
};
class SkillMagic : public AimedAutoSkill<MagicData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Magic";
  RECORD_OF(SkillMagic, UpgradeSkill, SkillWeaponName)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void RefreshSkillView() override {
    AimedAutoSkill::RefreshSkillView();
    const std::string element = SkillData.damageType.value_or("");
    if (!element.empty() && WeaponCount() == 1) CreateWeapon("SkillWeapon_Magic_" + element);
  }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, clipNumber, static_cast<float>(SkillData.clipNumber));
  }
  Weapon* ChooseWeapon() override { return GetWeapon(1) ? GetWeapon(1) : AttachedWeapon(); }
};
REGISTER(Component, SkillMagic);

// ---- A sneeze over part of a circle, later a wet one

struct SneezeData : UpgradeSkillDataBase {
  float intervalTime = 0, arcAngle = 0;  // seconds, degrees
  bool enableWater = false;
  float radius = 0, dmgRatio = 0;
  RECORD_OF(SneezeData, UpgradeSkillDataBase, intervalTime, arcAngle, enableWater, radius, dmgRatio)
};
class SkillSneeze : public AimedAutoSkill<SneezeData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Sneeze", SkillWeapon_Water = "SkillWeapon_Sneeze_Water";
  RECORD_OF(SkillSneeze, UpgradeSkill, SkillWeaponName, SkillWeapon_Water)

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeapon_Water}; }
  void RefreshSkillView() override {
    AimedAutoSkill::RefreshSkillView();
    SearchEnemyRadius = SkillData.radius;
  }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, bulletRadius, SkillData.radius);
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    weapon.customAttributeDict.Set("arcAngle", SkillData.arcAngle);
  }
  Weapon* ChooseWeapon() override { return GetWeapon(SkillData.enableWater ? 1 : 0); }
  bool Shoot(Weapon* weapon) override { return FireTowards(weapon, currentTarget.Get()); }
};
REGISTER(Component, SkillSneeze);

// ---- Explosions on and around an enemy

struct FireBallData : UpgradeSkillDataBase {
  float intervalTime = 0;
  int fireballCount = 0;
  bool dotEnable = false;
  float explosionRadius = 0, explosionDamage = 0;
  RECORD_OF(FireBallData, UpgradeSkillDataBase, intervalTime, fireballCount, dotEnable, explosionRadius,
            explosionDamage)
};
class SkillFireBall : public AimedAutoSkill<FireBallData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_FireBall", SkillWeapon_FrameArea = "SkillWeapon_FireBall_FlameArea";
  float frameAreaRadius = 3, frameDmgRatio = 0.1f;  // of the burning ground
  float bulletAreaRadius = 10;                      // around the enemy, for all but the first
  float bulletIntervalTime = 0.1f;                  // seconds from one to the next
  RECORD_OF(SkillFireBall, UpgradeSkill, SkillWeaponName, SkillWeapon_FrameArea, frameAreaRadius, frameDmgRatio,
            bulletAreaRadius, bulletIntervalTime)

  void UseSkill() override {
    const Vec3 place = currentTarget->FootPos();
    UseSkillAtPos(place);
    for (int i = 1; i < SkillData.fireballCount; i++)
      ShootLater(place + Util::EngineRandom.InsideUnitCircle(bulletAreaRadius),
                 bulletIntervalTime * static_cast<float>(i));
  }
  void UseSkillAtPos(Vec3 position) override {
    SkillBase::UseSkillAtPos(position);
    if (!FireFrom(AttachedWeapon(), position)) return;
    leftTriggerInterval = SkillData.intervalTime;
    AfterSkillTrigger();
    if (SkillData.dotEnable) Burn(position);
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeapon_FrameArea}; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    if (index == 1) {
      Set(weapon, bulletRadius, frameAreaRadius);
      // The card for more damage is for the explosions, unlike that of SkillFireBomb.
      return Set(weapon, dmgRatio, frameDmgRatio * (1 + GetSkillDmgRatio()));
    }
    Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, ScaledExplosion(SkillData.explosionDamage));
  }

 private:
  Task<> ShootLater(Vec3 position, float seconds) {
    co_await Delay(seconds);
    UseSkillAtPos(position);
  }
  Task<> Burn(Vec3 position) {
    co_await Delay(0.5);
    FireFrom(GetWeapon(1), position);
  }
};
REGISTER(Component, SkillFireBall);

// ---- Two birds that circle the hero for a while and strike whenever it does

struct PhoenixData : UpgradeSkillDataBase {
  float intervalTime = 0, lifeTime = 0;  // seconds without them, and with them
  bool enableAddLifetime = false;        // their owner's kills extend it
  float dmgRatio = 0;
  RECORD_OF(PhoenixData, UpgradeSkillDataBase, intervalTime, lifeTime, enableAddLifetime, dmgRatio)
};
class SkillPhoenix : public AutoSkillBase<PhoenixData> {
 public:
  std::string SkillWeaponName = "SkillWeapon_Phoenix";
  float rotateRadius = 5, rotateSpeed = 180;  // metres, degrees a second
  float ringHeight = 1.3f;                    // metres over the ground
  float onceAddLifeTime = 0.5f;               // seconds for a kill
  RECORD_OF(SkillPhoenix, UpgradeSkill, SkillWeaponName, rotateRadius, rotateSpeed, ringHeight, onceAddLifeTime)

  void InitSkill() override {
    AutoSkillBase::InitSkill();
    isSkillActive = false;
    ::OnWeaponStartAttack.Add(this, [this](auto* const& weapon) { OnWeaponStartAttack(weapon); });
    if (StateInfo()) StateInfo()->OnKillCallback.Add(this, [this](DamageInfo* const& hit) { OnKillCallback(hit); });
  }
  void RemoveSkill() override {
    for (size_t i = 0; i < WeaponCount(); i++) GameEntities().HideEntity(GetWeapon(i));
    AutoSkillBase::RemoveSkill();
  }
  bool CanUseSkill() override { return !isSkillActive && AutoSkillBase::CanUseSkill(); }
  void UpdateSkill(float elapsed) override {
    AutoSkillBase::UpdateSkill(elapsed);
    if (!isSkillActive) return;
    angle += rotateSpeed * elapsed;
    leftLifeTime -= elapsed;
    if (leftLifeTime <= 0) return CleanCurrentSkill();
    Circle();
  }
  void AutoSkillRelease() override {
    if (!AttachedWeapon()) return;
    isSkillActive = true;
    addLifeTime = 0;
    leftLifeTime = SkillData.lifeTime;
    leftTriggerInterval = SkillData.intervalTime + SkillData.lifeTime;
    ShowBirds();
    Circle();
  }
  void CleanCurrentSkill() override {
    if (!std::exchange(isSkillActive, false)) return;
    leftTriggerInterval = SkillData.intervalTime;
    ShowBirds();
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    AutoSkillRelease();
    return true;
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    weapon.SetVisible(isSkillActive);
  }

 private:
  void ShowBirds() {
    for (size_t i = 0; i < WeaponCount(); i++)
      if (Weapon* bird = GetWeapon(i)) bird->SetVisible(isSkillActive);
  }
  void Circle() {
    const float step = 360 / static_cast<float>(WeaponCount());
    for (size_t i = 0; i < WeaponCount(); i++) {
      Weapon* bird = GetWeapon(i);
      if (!bird) continue;
      const Quat turn = Quat::AngleAxis(angle + step * static_cast<float>(i), {0, 1, 0});
      bird->GetNode().SetWorldPosition(GetNode().WorldPosition() + turn * Vec3{rotateRadius, ringHeight, 0});
      bird->GetNode().SetWorldRotation(turn);  // ahead is along the circle
    }
  }
  void OnWeaponStartAttack(const BattleEntityWeaponBase* weapon) {
    const EntityTargetable* hero = BattleHero();
    if (!isSkillActive || !hero || hero->AttachedWeapon != weapon) return;
    bool hasFired = false;
    for (size_t i = 0; i < WeaponCount(); i++) hasFired |= Fire(GetWeapon(i), hero->currentTarget.Get());
    if (hasFired) AfterSkillTrigger();
  }
  void OnKillCallback(const DamageInfo* hit) {
    constexpr float MostAdded = 3;  // seconds
    if (!SkillData.enableAddLifetime || !isSkillActive || addLifeTime >= MostAdded || hit->Attacker != Owner()) return;
    addLifeTime += onceAddLifeTime;
    leftLifeTime += onceAddLifeTime;
  }

  bool isSkillActive = false;
  float angle = 0;  // degrees
  float leftLifeTime = 0, addLifeTime = 0;
};
REGISTER(Component, SkillPhoenix);
}  // namespace
