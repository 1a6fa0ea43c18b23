// What each buff does.
#include "base/Math.h"
#include "game/battle/buffs/BuffBase.h"
#include "game/battle/contracts/Contracts.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/config/AttributeType.h"

REGISTER(Component, BuffThunder);
REGISTER(Component, BuffWater);
REGISTER(Component, BuffWind);

// ---- Thunder: paralyses the actor now and then

void BuffThunder::OnBuffAdd() {
  BuffBase::OnBuffAdd();
  Hit(DamageType::Thunder, _caster.Get());
}

void BuffThunder::OnDebuffTriggerOn() {
  BuffBase::OnDebuffTriggerOn();
  if (!Actor || !Actor->stateInfo) return;
  Actor->stateInfo->AddControlType(ControlType::Electrify);
  IContract* justice = ActiveContract(ContractType::Justice);
  if (justice && justice->CheckCondition(*Actor)) justice->CastContract(_caster.Get(), *Actor);
}

void BuffThunder::OnDebuffTriggerOff() {
  BuffBase::OnDebuffTriggerOff();
  if (Actor && Actor->stateInfo) Actor->stateInfo->RemoveControlType(ControlType::Electrify);
}

// ---- Water: slow, and ready to freeze

void BuffWater::OnBuffAdd() {
  BuffBase::OnBuffAdd();
  Modify(AttributeType::moveSpeed, AlgorithmType::times, speedRatio);
  Hit(DamageType::Water, _caster.Get());
  coldHits = 0;
  if (Actor && Actor->stateInfo) Actor->stateInfo->OnBeHittedCallback.Add<&BuffWater::OnBeHitted>(this);
}

int BuffWater::CalculateMaxStack() const { return IsContractActive(ContractType::ColdWind) ? 3 : maxStack; }

void BuffWater::OnBeHitted(DamageInfo* const& hit) {
  if (hit->damageType == DamageType::ColdWind || !Actor || !Actor->stateInfo) return;
  if (Actor->stateInfo->CurrentControlType == ControlType::Freeze || Actor->BuffLogic->HaveBuff("Ice")) return;
  if (auto* coldWind = ActiveContract<ContractColdWind>(ContractType::ColdWind))
    coldWind->OnTargetBeHitted(_caster.Get(), *Actor, coldHits);
}

// ---- Wind: easily thrown about

void BuffWind::OnBuffAdd() {
  BuffBase::OnBuffAdd();
  Modify(AttributeType::impactResistance, AlgorithmType::times, ratio);
  Modify(AttributeType::impactResistance, AlgorithmType::afterPlus, static_cast<float>(afterPlusValue));
  Hit(DamageType::Wind, _caster.Get());
}

namespace {
// ---- Fire: burns

class BuffFire : public BuffBase {
 public:
  float dmgRatio = 0.5f;  // of the caster's attack, each time
  RECORD_OF(BuffFire, BuffBase, dmgRatio)

 protected:
  void OnDebuffTriggerOn() override {
    BuffBase::OnDebuffTriggerOn();
    Hit(DamageType::Fire, _caster.Get(), CeilToInt(dmgRatio * static_cast<float>(BaseAtk)), DamageTag::Fire);
  }
  void UpdateBuff(float) override {
    if (!Actor) RemoveBuff();
  }
};
REGISTER(Component, BuffFire);

// ---- Knife: every step hurts

class BuffKnife : public BuffBase {
 public:
  float lifeRatio = 0.01f;   // of the actor's full health, each time
  float distance = 1;        // metres between two hits
  float maxDmgRatio = 0.9f;  // of the caster's attack, at most
  float bitingRatio = 0.5f;  // with Biting: share of the damage added for each metre a second of speed
  RECORD_OF(BuffKnife, BuffBase, lifeRatio, distance, maxDmgRatio, bitingRatio)

 protected:
  void OnBuffAdd() override {
    BuffBase::OnBuffAdd();
    cachePos = Actor->FootPos();
    cacheDistance = 0;
  }
  void UpdateBuff(float) override {
    if (!Actor) return RemoveBuff();
    cacheDistance += Distance(Actor->FootPos(), cachePos);
    cachePos = Actor->FootPos();
    if (cacheDistance < distance) return;
    cacheDistance -= distance;
    TriggerDebuff();
  }
  void OnDebuffTriggerOn() override {
    BuffBase::OnDebuffTriggerOn();
    if (!Actor) return;
    const int most = CeilToInt(maxDmgRatio * static_cast<float>(BaseAtk));
    int damage = std::clamp(CeilToInt(lifeRatio * static_cast<float>(Actor->maxHp)), 0, std::max(most, 0));
    const bool isBiting = IsContractActive(ContractType::Biting);
    if (isBiting)
      damage =
          CeilToInt((Actor->GetAttribute(AttributeType::moveSpeed) * bitingRatio + 1) * static_cast<float>(damage));
    Hit(isBiting ? DamageType::Biting : DamageType::Knife, nullptr, damage, DamageTag::Knife);
  }

 private:
  Vec3 cachePos;
  float cacheDistance = 0;
};
REGISTER(Component, BuffKnife);

// ---- Ice: frozen

class BuffIce : public BuffBase {
 protected:
  void OnBuffAdd() override {
    BuffBase::OnBuffAdd();
    if (Actor->stateInfo) Actor->stateInfo->AddControlType(ControlType::Freeze);
    Hit(DamageType::Ice, _caster.Get());
  }
  void UpdateBuff(float) override {
    constexpr float brittle = 0.3f;  // share of health up to which the contract Water Break kills the actor
    if (Actor && Actor->HpRatio() <= brittle && IsContractActive(ContractType::WaterBreak))
      Hit(DamageType::WaterBreak, nullptr, Actor->hp);
  }
  void OnBuffRemove() override {
    if (!Actor) return;
    if (Actor->stateInfo) Actor->stateInfo->RemoveControlType(ControlType::Freeze);
    if (auto* coldWind = ActiveContract<ContractColdWind>(ContractType::ColdWind)) coldWind->OnIceBuffRemove(*Actor);
  }
};
REGISTER(Component, BuffIce);

// ---- Breeze: the next attacks come sooner

class BuffBreeze : public BuffBase {
 public:
  float cooldownTimes = -0.7f;  // cool-down times (1 + this)
  int impactValue = 0;          // added to the impact
  RECORD_OF(BuffBreeze, BuffBase, cooldownTimes, impactValue)

  void OnShow(Recyclable* userData) override {
    BuffBase::OnShow(userData);
    ::OnWeaponStartAttack.Add<&BuffBreeze::OnWeaponStartAttack>(this);
  }
  void ApplyBuff(EntityTargetable* caster, const std::any& data) override {
    if (const auto* breeze = std::any_cast<BreezeData>(&data)) {
      maxStack = breeze->maxStack;
      onceAddStack = breeze->onceAddStack;
    }
    const int before = CurrentStack;
    BuffBase::ApplyBuff(caster, data);
    if (CurrentStack > before) ShowGain(CurrentStack - before);
  }

 protected:
  void OnBuffAdd() override {
    BuffBase::OnBuffAdd();
    Modify(AttributeType::coolDown, AlgorithmType::times, cooldownTimes);
    Modify(AttributeType::impact, AlgorithmType::plus, static_cast<float>(impactValue));
  }

 private:
  void OnWeaponStartAttack(BattleEntityWeaponBase* const& weapon) {
    if (Actor && Actor->AttachedWeapon == weapon && --CurrentStack <= 0) RemoveBuff();
  }
  void ShowGain(int stacks) const {
    if (!Actor || !BattleControl::Instance) return;
    auto hit = DamageInfo::Create(nullptr, Actor.Get());
    hit->Damage = stacks;
    hit->damageType = DamageType::Breeze;
    BattleControl::Instance->ShowOtherFloating(Actor->TopPos(), *hit);
  }
};
REGISTER(Component, BuffBreeze);
}  // namespace
