// Skills triggered by every nth gain of experience.
#include "game/battle/skills/UpgradeSkill.h"

namespace {
using enum AttributeType;

struct ExpCountDataBase : UpgradeSkillDataBase {
  int expTimes = 0;
  RECORD_OF(ExpCountDataBase, UpgradeSkillDataBase, expTimes)
};

template <class T>
class ExpCountSkillBase : public UpgradeSkillBase<T>, public IExpCountSkill {
 public:
  int CurrentGetExpTimes = 0, NeedGetExpTimes = 1;

  void InitLogicTag() override {}
  void InitSkill() override {
    CurrentGetExpTimes = 0;
    UpgradeSkillBase<T>::InitSkill();
    GetExpEvent.Add(this, [this] { OnGetExpEventCount(); });
  }
  bool ExtraSkillRelease(DamageInfo*) override { return false; }

 protected:
  void RefreshSkillView() override { NeedGetExpTimes = std::max(this->SkillData.expTimes, 1); }
  static void AskFor(SubEntityTypeTag family, float interval, EntityTargetable* target) {
    auto hit = DamageInfo::Create(nullptr, target);
    OnExtraSkillRelease.Send({interval, static_cast<int>(family)}, hit.get());
  }

 private:
  void OnGetExpEventCount() {
    if (++CurrentGetExpTimes < NeedGetExpTimes) return;
    CurrentGetExpTimes -= NeedGetExpTimes;
    if (BattleStatus() == BattleStatusType::InBattle) ExpCountSkillRelease();
  }
};

// ---- All automatic skills once more

struct ExpAutoSkillDataBase : ExpCountDataBase {
  float triggerInterval = 0;  // seconds between two for each skill
  RECORD_OF(ExpAutoSkillDataBase, ExpCountDataBase, triggerInterval)
};
class SkillExpAutoSkill : public ExpCountSkillBase<ExpAutoSkillDataBase> {
 public:
  void ExpCountSkillRelease() override {
    AskFor(SubEntityTypeTag::AutoSkill, SkillData.triggerInterval, nullptr);
    AfterSkillTrigger();
  }
};
REGISTER(Component, SkillExpAutoSkill);

// ---- Bullets at the nearest enemy

struct ExpBulletDataBase : ExpCountDataBase {
  float dmgRatio = 0;
  int bulletCount = 0;
  RECORD_OF(ExpBulletDataBase, ExpCountDataBase, dmgRatio, bulletCount)
};
class SkillExpBullet : public ExpCountSkillBase<ExpBulletDataBase> {
 public:
  std::string SkillWeaponName = "SkillWeapon_TimeBomb";
  RECORD_OF(SkillExpBullet, UpgradeSkill, SkillWeaponName)

  void ExpCountSkillRelease() override {
    SearchTarget();
    if (Fire(AttachedWeapon(), currentTarget.Get())) AfterSkillTrigger();
  }

 protected:
  std::vector<std::string> WeaponNames() const override { return {SkillWeaponName}; }
  void SetUpWeapon(size_t, Weapon& weapon) override {
    Set(weapon, dmgRatio, Scaled(SkillData.dmgRatio));
    Set(weapon, clipNumber, static_cast<float>(SkillData.bulletCount));
  }
};
REGISTER(Component, SkillExpBullet);

// ---- All passive skills, with the next attack of the owner

struct ExpPassiveDataBase : ExpCountDataBase {
  Unread<std::optional<SubEntityTypeTag>> passiveSkillType;
  float triggerInterval = 0.1f;
  RECORD_OF(ExpPassiveDataBase, ExpCountDataBase, passiveSkillType, triggerInterval)
};
class SkillExpPassive : public ExpCountSkillBase<ExpPassiveDataBase> {
 public:
  void InitSkill() override {
    m_nextAttackTriggerPassive = false;
    ExpCountSkillBase::InitSkill();
    OnWeaponStartAttack.Add(this, [this](BattleEntityWeaponBase* const& weapon) { OnWeaponAttack(*weapon); });
  }
  void ExpCountSkillRelease() override {
    m_nextAttackTriggerPassive = true;
    AfterSkillTrigger();
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    ExpCountSkillRelease();
    return false;
  }

 private:
  void OnWeaponAttack(const BattleEntityWeaponBase& weapon) {
    if (!m_nextAttackTriggerPassive || !Owner() || Owner()->AttachedWeapon != &weapon) return;
    m_nextAttackTriggerPassive = false;
    if (EntityTargetable* target = Owner()->currentTarget.Get())
      AskFor(SubEntityTypeTag::PassiveSkill, SkillData.triggerInterval, target);
  }
  bool m_nextAttackTriggerPassive = false;
};
REGISTER(Component, SkillExpPassive);
}  // namespace
