#pragma once
// A skill triggered by the condition of its affix: a hit, a kill, low health, a new contract. It uses the affix's
// record for its level; when the level changes, the effects of the old record are withdrawn first.
//
//   class EffectFirework : public EffectSkillBase {
//     void TriggerEffect(DamageInfo* hit) override { ... }   // and TriggerOff, if something is to be taken back
//   };
//   REGISTER(Component, EffectFirework);
//
// with a template of the same name in content/objects/skills.
#include "base/Json.h"
#include "game/battle/skills/Skill.h"

class EffectSkillBase : public SkillBase {
 public:
  const Config::AffixBean* currentAffixBean = nullptr;  // the level in force; null before the first and after the last
  int effectSkillLevel = 1;
  bool IsEffectTrigger = false;  // a condition that lasts (little health, standing still) is met

  virtual void TriggerEffect(DamageInfo* /*hit*/) {}  // null unless triggered by a hit; valid during the call
  virtual void TriggerOff() {}                        // may be called twice
  virtual void OnAdd() {}                             // for affixes that act at once: with each new level
  virtual void OnRemove() {}
  // The events that a condition can name.
  virtual void OnBuildingBreakEvent(BattleEntityPlaceHolder* /*slot*/) { TriggerEffect(nullptr); }
  virtual void OnBeRebornEvent() { TriggerEffect(nullptr); }
  virtual void OnGetExpEvent() { TriggerEffect(nullptr); }
  virtual void OnSpecialAction() { TriggerEffect(nullptr); }
  virtual void OnContractActive() { TriggerEffect(nullptr); }
  virtual void OnEnemyDeadEvent(Vec3 /*place*/) { TriggerEffect(nullptr); }
  virtual void CoinChangeEvent() { TriggerEffect(nullptr); }
  virtual void LootEquipItemEvent() { TriggerEffect(nullptr); }
  virtual void LootResItemEvent() { TriggerEffect(nullptr); }
  virtual void OnPartStart() { TriggerEffect(nullptr); }
  virtual void OnMachineUsed() { TriggerEffect(nullptr); }

  void RefreshSkillData() override;
  void RemoveSkill() override;
  // For the check of content: throws std::invalid_argument when `CustomData` holds what this skill never reads.
  virtual void CheckCustomData(const Json& data) const {
    if (!data.IsEmpty()) throw std::invalid_argument("this skill does not use CustomData");
  }

 protected:
  // First level of each affix that the level in force relates to.
  std::vector<const Config::AffixBean*> RelatedBeans() const;
  std::string FirstAffix() const { return affixList.empty() ? "" : affixList.front(); }

  virtual void InitAffixData();  // begins to listen for the condition of the level in force
  virtual void RemoveAffix();    // ends that
  virtual void ConditionCheck();
  virtual void EffectTriggerOn();
  virtual void EffectTriggerOff();

 private:
  bool IsConditionMet(const EntityTargetable& owner) const;
  template <class List, class F>
  void Listen(List& event, F call) {
    wiring.push_back(event.Add(typename List::Callback(std::move(call))));
  }

  std::vector<Subscription> wiring;
  bool isAdded = false;
};

// An effect with numbers of its own: each level has them as the record T in its `CustomData`.
template <class T, class Base = EffectSkillBase>
class EffectWith : public Base {
 public:
  void CheckCustomData(const Json& data) const override { FromJsonStrictly<T>(data); }

 protected:
  T ReadCustomData() const {  // of the level in force
    if (!this->currentAffixBean || this->currentAffixBean->CustomData.empty()) return {};
    return FromJson<T>(Json::Parse(this->currentAffixBean->CustomData));
  }
};
