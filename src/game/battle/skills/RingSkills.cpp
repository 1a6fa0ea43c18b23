// Skills that keep a ring of balls around the hero for a while.
#include "engine/Node.h"
#include "game/battle/bullets/BattleEntityBullet.h"
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

class IBallRing {
 public:
  virtual void AddBubbleBullet(BattleEntityBulletBase& ball) = 0;

 protected:
  ~IBallRing() = default;
};

// Does not fly and does not age: the ring of its skill carries it and ends it.
class BubbleBullet : public BattleEntityRaycastBullet {
 public:
  void OnShow(Recyclable* userData) override {
    BattleEntityRaycastBullet::OnShow(userData);
    auto* ring = Weapon() ? dynamic_cast<IBallRing*>(Weapon()->customAttributeDict.GetObject("skill")) : nullptr;
    if (!ring) return BulletDisable();
    ring->AddBubbleBullet(*this);
  }
  void OnUpdate(float elapsed, float) override {
    if (!IsBulletActive() || !Visible() || elapsed <= 0) return;
    currentPosition = GetNode().WorldPosition();
    if (HitCheck({0, 1, 0})) OnHit();
  }
};
REGISTER(Component, BubbleBullet);

template <class T>
class RingSkill : public AutoSkillBase<T>, public IBallRing {
 public:
  std::string SkillWeaponName, SkillExplosionWeaponName;
  float rotateRadius = 3, rotateSpeed = 0.5f;  // metres, degrees a second
  float ringHeight = 0.7f;                     // metres over the ground
  RECORD_OF(RingSkill, UpgradeSkill, SkillWeaponName, SkillExplosionWeaponName, rotateRadius, rotateSpeed, ringHeight)

  bool CanUseSkill() override { return !isBubbleActive && AutoSkillBase<T>::CanUseSkill(); }
  void UpdateSkill(float elapsed) override {
    AutoSkillBase<T>::UpdateSkill(elapsed);
    if (!isBubbleActive) return;
    angle += rotateSpeed * elapsed;
    leftLifeTime -= elapsed;
    if (leftLifeTime <= 0) return CleanCurrentSkill();
    for (size_t i = 0; i < bubblesList.size(); i++)
      if (bubblesList[i].ball) Place(bubblesList[i]);
  }
  void CleanCurrentSkill() override {
    if (!std::exchange(isBubbleActive, false)) return;
    for (const Ball& one : std::exchange(bubblesList, {}))
      if (one.ball) one.ball->BulletDisable();
  }
  void AutoSkillRelease() override {
    CleanCurrentSkill();
    const EntityTargetable* hero = BattleHero();
    SkillBase::Weapon* weapon = ChooseWeapon();
    if (!hero || hero->IsDead || !weapon) return;
    isBubbleActive = true;
    leftLifeTime = this->SkillData.lifeTime;
    this->leftTriggerInterval = this->SkillData.intervalTime + this->SkillData.lifeTime;
    weapon->AttackBySkill();
    this->AfterSkillTrigger();
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    AutoSkillRelease();
    return false;  // each request brings a whole new ring, however soon it comes
  }
  void RemoveSkill() override {
    CleanCurrentSkill();
    AutoSkillBase<T>::RemoveSkill();
  }
  void AddBubbleBullet(BattleEntityBulletBase& ball) override {
    if (!isBubbleActive) return ball.BulletDisable();
    const int step = BallCount() > 0 ? 360 / BallCount() : 0;
    bubblesList.push_back({&ball, static_cast<float>(step) * static_cast<float>(bubblesList.size())});
    Place(bubblesList.back());
  }

 protected:
  struct Ball {
    Ref<BattleEntityBulletBase> ball;
    float angle;  // degrees, in the ring
  };
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName, SkillExplosionWeaponName}; }
  virtual SkillBase::Weapon* ChooseWeapon() { return this->AttachedWeapon(); }
  virtual int BallCount() const = 0;
  void SetUpRing(SkillBase::Weapon& weapon) {
    constexpr float ForEver = 999;  // seconds: the ring ends them
    this->Set(weapon, lifeTime, ForEver);
    this->Set(weapon, clipNumber, static_cast<float>(BallCount()));
    this->Set(weapon, dmgRatio, this->Scaled(this->SkillData.dmgRatio));
    weapon.customAttributeDict.Set("skill", this);
  }

  bool isBubbleActive = false;
  std::vector<Ball> bubblesList;  // in the order in which they joined
  float angle = 0;                // degrees

 private:
  void Place(const Ball& one) const {
    const Quat turn = Quat::AngleAxis(angle + one.angle, {0, 1, 0});
    one.ball->GetNode().SetWorldPosition(this->GetNode().WorldPosition() + turn * Vec3{rotateRadius, ringHeight, 0});
  }

  float leftLifeTime = 0;  // seconds
};

// ---- Bubbles that take a hit each in place of the hero

struct BubblesData : UpgradeSkillDataBase {
  float intervalTime = 0, lifeTime = 0;  // seconds without a ring, and with one
  int ballCount = 0;
  float dmgRatio = 0;
  bool switchShieldExplosion = false;  // the bubble that takes a hit explodes
  float explosionRadius = 0, explosionDamage = 0;
  bool switchShieldHealth = false;  // and heals allies around it
  float hpRatio = 0;                // by this share of their health
  RECORD_OF(BubblesData, UpgradeSkillDataBase, intervalTime, lifeTime, ballCount, dmgRatio, switchShieldExplosion,
            explosionRadius, explosionDamage, switchShieldHealth, hpRatio)
};
class SkillBubbles : public RingSkill<BubblesData> {
 public:
  SkillBubbles() {
    SkillWeaponName = "SkillWeapon_Bubble";
    SkillExplosionWeaponName = "SkillWeapon_Bubbles_Explosion";
  }
  void InitSkill() override {
    RingSkill::InitSkill();
    if (StateInfo()) StateInfo()->OnBeHittedCallback.Add(this, [this](DamageInfo* const& hit) { TriggerEffect(hit); });
  }
  void TriggerEffect(DamageInfo* hit) override {
    if (hit) BulletShield(*hit);
  }
  void CleanCurrentSkill() override {
    if (isBubbleActive) leftTriggerInterval = SkillData.intervalTime;
    RingSkill::CleanCurrentSkill();
  }

 protected:
  int BallCount() const override { return SkillData.ballCount; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    if (index == 0) return SetUpRing(weapon);
    Set(weapon, bulletRadius, ScaledRadius(SkillData.explosionRadius));
    Set(weapon, dmgRatio, ScaledExplosion(SkillData.explosionDamage));
  }

 private:
  void BulletShield(DamageInfo& hit) {
    std::erase_if(bubblesList, [](const Ball& one) { return !one.ball; });
    if (!isBubbleActive || bubblesList.empty() || hit.IsBlocked) return;
    const Ref<BattleEntityBulletBase> oldest = bubblesList.front().ball;
    const Vec3 place = oldest->GetNode().WorldPosition();
    bubblesList.erase(bubblesList.begin());
    hit.IsBlocked = true;
    if (SkillData.switchShieldExplosion) FireFrom(GetWeapon(1), place);
    if (SkillData.switchShieldHealth) FindAllDefenderAndRecoverHp(place);
    if (oldest) oldest->BulletDisable();
    if (bubblesList.empty()) CleanCurrentSkill();
  }
  void FindAllDefenderAndRecoverHp(Vec3 place) const {
    EntityTargetable* near[100];
    const int count = EntityTargetable::Near(place, SkillData.explosionRadius, near);
    for (int i = 0; i < count; i++)
      if (near[i]->IsFighting() && near[i]->campType != CampType::Attacker) near[i]->HpAddRatio(SkillData.hpRatio);
  }
};
REGISTER(Component, SkillBubbles);

// ---- Bulbs that hurt enemies near them

struct ThunderBallData : UpgradeSkillDataBase {
  float intervalTime = 0, lifeTime = 0;
  int clipNumber = 0;
  float dmgRatio = 0;
  bool switchExplosion = false;
  float explosionRadius = 0;
  RECORD_OF(ThunderBallData, UpgradeSkillDataBase, intervalTime, lifeTime, clipNumber, dmgRatio, switchExplosion,
            explosionRadius)
};
class SkillThunderBall : public RingSkill<ThunderBallData> {
 public:
  SkillThunderBall() {
    SkillWeaponName = "SkillWeapon_ThunderBall";
    SkillExplosionWeaponName = "SkillWeapon_ThunderBall_Explosion";
  }
  void CleanCurrentSkill() override {
    RingSkill::CleanCurrentSkill();
    angle = 0;
  }

 protected:
  int BallCount() const override { return SkillData.clipNumber; }
  void SetUpWeapon(size_t index, Weapon& weapon) override {
    SetUpRing(weapon);
    if (index == 1) Set(weapon, explosionRadius, ScaledRadius(SkillData.explosionRadius));
  }
  Weapon* ChooseWeapon() override { return GetWeapon(SkillData.switchExplosion ? 1 : 0); }
};
REGISTER(Component, SkillThunderBall);
}  // namespace
