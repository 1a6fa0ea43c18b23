#pragma once
// A skill that attacks with weapons of its own. Its numbers are the sum of what all its cards and affixes say, each at
// its level: `SkillData`. A new skill is a record of numbers, a class of one of the families below, and a template of
// the same name in content/objects/skills:
//
//   struct SnoreData : AttackCountDataBase {
//     float dmgRatio = 0;
//     RECORD_OF(SnoreData, AttackCountDataBase, dmgRatio)
//   };
//   class SkillSnore : public AttackCountSkillBase<SnoreData> {
//     std::vector<std::string> WeaponNames() const override { return {"SkillWeapon_Snore"}; }
//     void SetUpWeapon(size_t, Weapon& weapon) override {
//       Set(weapon, AttributeType::dmgRatio, Scaled(SkillData.dmgRatio));
//     }
//     void AttackCountSkillRelease() override { FireAtOwnersTarget(AttachedWeapon()); }
//   };
//   REGISTER(Component, SkillSnore);
//
// Its entry in Skills (content/tables/constants.skills.table) gives it a number, its data, a picture of its own (a file
// of content/icons), what the player needs before it is offered, and the cards that improve it; the rows of these cards
// and of their affixes follow from it. Their texts are Card:Snore, Card:SnoreDesc and Card:SnoreTwist. Besides it needs
// a weapon (TbWeaponBaseInfo), what that fires (TbRangeActionInfo) and the bullet: a row of TbBulletInfo, and a
// template in content/objects/bullets.
#include "game/battle/skills/EffectSkill.h"
#include "game/common/GameEvents.h"

struct UpgradeSkillDataBase {
  std::optional<std::string> Remark, effectType;  // notes for designers
  // Each is added to the factor of the number in its name.
  float explosionRadiusTimes = 0, explosionDmgRatioTimes = 0, dmgRatioTimes = 0;
  float triggerChanceTimes = 0, intervalTimeTimes = 0;
  RECORD(UpgradeSkillDataBase, Remark, effectType, explosionRadiusTimes, explosionDmgRatioTimes, dmgRatioTimes,
         triggerChanceTimes, intervalTimeTimes)
};
// Adds `other` to `data`: numbers are summed, flags combined by "or", optional members replaced where it has one.
// Throws std::invalid_argument when the record has a member of another type.
void AddSkillData(const Type& type, void* data, const void* other);

class UpgradeSkill : public EffectSkillBase {
 public:
  // The element that it counts as for affixes and other skills.
  ElementEntityTypeTag elementEntityTypeTag = ElementEntityTypeTag::None;
  RECORD_OF(UpgradeSkill, SkillBase, elementEntityTypeTag)

  // An extra release, requested by another skill. Returns whether the pause that the request tells begins: until it is
  // over, such requests are ignored.
  virtual bool ExtraSkillRelease(DamageInfo* hit) = 0;

  void InitLogicTag() override;
  void InitSkill() override;
  bool CanUseSkill() override;
  void RemoveSkill() override;
  void RefreshSkillData() override;
  void RefreshSkillReal();  // sums up the numbers again, without checking the condition of the affix
  std::string Missing() const override;
  float GetSkillCdRatio() const override { return SkillBase::GetSkillCdRatio() + Data().intervalTimeTimes; }
  float GetTriggerChanceRatio() const override {
    return SkillBase::GetTriggerChanceRatio() + Data().triggerChanceTimes;
  }
  // Added to a factor of damage, so without the 1.
  float GetSkillDmgRatio() const override { return Attribute(AttributeType::skillDmgRatio); }

 protected:
  virtual UpgradeSkillDataBase& Data() = 0;
  const UpgradeSkillDataBase& Data() const { return const_cast<UpgradeSkill*>(this)->Data(); }
  virtual void ResetData() = 0;
  virtual void AddCustomData(const std::string& text) = 0;  // of one level of one affix

  virtual std::vector<std::string> WeaponNames() const { return {}; }
  // After each change of the numbers, for every weapon that has arrived.
  virtual void SetUpWeapon(size_t /*index*/, Weapon& /*weapon*/) {}
  virtual void RefreshSkillView() {}  // before that: what else follows from the numbers

  // Scale a number of the skill by its cards and affixes.
  float Scaled(float dmgRatio) const { return dmgRatio * (1 + Data().dmgRatioTimes + GetSkillDmgRatio()); }
  float ScaledExplosion(float dmgRatio) const {
    return dmgRatio * (1 + Data().explosionDmgRatioTimes + GetSkillDmgRatio());
  }
  float ScaledRadius(float explosionRadius) const { return explosionRadius * (1 + Data().explosionRadiusTimes); }
  float ScaledInterval(float seconds) const { return std::max(seconds * GetSkillCdRatio(), minInterval); }
  static void Set(Weapon& weapon, AttributeType type, float value) { weapon.attributeHolders[type] = value; }

  // These do nothing without a weapon, and return whether it has fired.
  static bool Fire(Weapon* weapon, const EntityTargetable* target);  // from where it is
  static bool FireFrom(Weapon* weapon, Vec3 position);
  enum class Aim { Level, AtFeet };
  static bool FireTowards(Weapon* weapon, const EntityTargetable* target, Aim aim = Aim::Level);  // turns all of it
  static void Raise(Weapon* weapon);  // over its owner's hand

 private:
  void FoldData();
  void RemoveAddedElements();
  void OnExtraSkillRelease(const ExtraTriggerData& trigger, DamageInfo* hit);
  void OnExtraSkillReleaseSuccess();
  std::vector<ElementType> tempElementList;  // what the numbers in force add to the owner's elements
  double lastTriggerTime = -1e9;             // game time
};

template <class T>
class UpgradeSkillBase : public UpgradeSkill {
 public:
  T SkillData;
  void CheckCustomData(const Json& data) const override {
    T sum;
    const T more = FromJsonStrictly<T>(data);
    AddSkillData(TypeOf<T>(), &sum, &more);
  }

 protected:
  UpgradeSkillDataBase& Data() override { return SkillData; }
  void ResetData() override { SkillData = {}; }
  void AddCustomData(const std::string& text) override {
    const T more = FromJson<T>(Json::Parse(text));
    AddSkillData(TypeOf<T>(), &SkillData, &more);
  }
};

// ---- Skills that fire on every nth attack of their owner

struct AttackCountDataBase : UpgradeSkillDataBase {
  int hitTimes = 0;
  RECORD_OF(AttackCountDataBase, UpgradeSkillDataBase, hitTimes)
};

class IAttackCountSkill {
 public:
  virtual void AttackCountSkillRelease() = 0;

 protected:
  ~IAttackCountSkill() = default;
};

template <class T>
class AttackCountSkillBase : public UpgradeSkillBase<T>, public IAttackCountSkill {
 public:
  int CurrentHitTimes = 0, NeedHitTimes = 1;

  void InitLogicTag() override {
    UpgradeSkill::InitLogicTag();
    this->logicTag.AddSubTag(SubEntityTypeTag::AttackCountSkill);
  }
  void InitSkill() override {
    UpgradeSkillBase<T>::InitSkill();
    CurrentHitTimes = 0;
    ::OnWeaponStartAttack.Add(this, [this](auto* const& weapon) { OnWeaponStartAttack(weapon); });
  }
  bool ExtraSkillRelease(DamageInfo*) override {
    AttackCountSkillRelease();
    return false;
  }

 protected:
  void RefreshSkillView() override {
    NeedHitTimes = std::max(this->SkillData.hitTimes + this->GetSkillHitTimeChange(), 1);
  }
  // Without a target nothing happens.
  void FireAtOwnersTarget(SkillBase::Weapon* weapon) {
    if (this->Owner() && this->Fire(weapon, this->Owner()->currentTarget.Get())) this->AfterSkillTrigger();
  }

 private:
  void OnWeaponStartAttack(BattleEntityWeaponBase* weapon) {
    if (!this->Owner() || this->Owner()->AttachedWeapon != weapon || ++CurrentHitTimes < NeedHitTimes) return;
    CurrentHitTimes -= NeedHitTimes;
    AttackCountSkillRelease();
  }
};

// ---- Skills that fire by themselves at intervals

class IAutoSkill {
 public:
  virtual void AutoSkillRelease() = 0;
  virtual void CleanCurrentSkill() {}  // the hero has fallen

 protected:
  ~IAutoSkill() = default;
};

template <class T>
class AutoSkillBase : public UpgradeSkillBase<T>, public IAutoSkill {
 public:
  void InitLogicTag() override {
    UpgradeSkill::InitLogicTag();
    this->logicTag.AddSubTag(SubEntityTypeTag::AutoSkill);
  }
  void InitSkill() override {
    UpgradeSkillBase<T>::InitSkill();
    OnHeroDeadEvent.Add(this, [this] { CleanCurrentSkill(); });
  }
  void UpdateSkill(float elapsed) override {
    UpgradeSkillBase<T>::UpdateSkill(elapsed);
    if (this->CanUseSkill()) AutoSkillRelease();
  }
  bool CanUseSkill() override { return UpgradeSkillBase<T>::CanUseSkill() && this->leftTriggerInterval <= 0; }

 protected:
  void RefreshSkillView() override {
    this->SkillData.intervalTime = this->ScaledInterval(this->SkillData.intervalTime);
  }
};

// ---- Skills triggered by hits, by chance

class IPassiveSkill {
 public:
  virtual void PassiveSkillRelease(DamageInfo* hit) = 0;

 protected:
  ~IPassiveSkill() = default;
};

template <class T>
class PassiveSkillBase : public UpgradeSkillBase<T>, public IPassiveSkill {
 public:
  void InitLogicTag() override {
    UpgradeSkill::InitLogicTag();
    this->logicTag.AddSubTag(SubEntityTypeTag::PassiveSkill);
  }
  void TriggerEffect(DamageInfo* hit) override {
    if (hit && CanUseSkill()) PassiveSkillRelease(hit);
  }
  bool CanUseSkill() override {
    return UpgradeSkillBase<T>::CanUseSkill() && this->leftTriggerInterval <= 0 && RollsChance();
  }
  bool ExtraSkillRelease(DamageInfo* hit) override {
    if (hit) PassiveSkillRelease(hit);
    return hit;
  }

 protected:
  virtual bool IsIntervalScaled() const { return false; }
  void RefreshSkillView() override {
    if (IsIntervalScaled()) this->SkillData.triggerInterval *= this->GetSkillCdRatio();
    this->SkillData.triggerChance *= this->GetTriggerChanceRatio() * this->GetTriggerChanceCorrectionFactor();
  }

 private:
  bool RollsChance() const;
};

bool RollSkillChance(float chance);
template <class T>
bool PassiveSkillBase<T>::RollsChance() const {
  return RollSkillChance(this->SkillData.triggerChance);
}

// ---- Skills triggered by gains of experience

class IExpCountSkill {
 public:
  virtual void ExpCountSkillRelease() = 0;

 protected:
  ~IExpCountSkill() = default;
};
