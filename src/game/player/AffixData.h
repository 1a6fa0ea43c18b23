#pragma once
// An affix as an object of content: one node that carries an Affix, in a tree of the affix's name. Battles go by the
// rows of TbAffixBaseInfo; these objects are optional.
#include "engine/Component.h"
#include "game/config/Affix.h"

struct AddAffixInfo;
struct DamageInfo;

class Affix : public Component {
 public:
  bool needDesc = false;
  std::string affixDescKey;
  ::AffixCondition AffixCondition = ::AffixCondition::OnAdd;
  float ConditionValue = 0;  // of WhenLowHp and WhenHighHp
  bool IsStackable = false;
  int MaxStackCount = 1;
  bool HaveLifeTime = false;
  float LifeTime = 0;             // seconds
  float tickTime = -1;            // seconds; -1: never again
  bool HaveCustomTarget = false;  // else its owner
  int AffixId = 0;
  RECORD(Affix, needDesc, affixDescKey, AffixCondition, ConditionValue, IsStackable, MaxStackCount, HaveLifeTime,
         LifeTime, tickTime, HaveCustomTarget, AffixId)

  virtual float GetValue() const { return 0; }
  virtual void TriggerAffix(const AddAffixInfo& /*request*/, DamageInfo& /*hit*/) const {}
  virtual void TriggerAffix(const AddAffixInfo& /*request*/) const {}
  virtual void TriggerAffix(Referable& /*target*/, int /*stackCount*/) const {}
};

struct AffixData {
  std::string AffixName;
  float Value = 0;
  static AffixData Create(const std::string& affixName);
  const Affix* AffixRes() const;  // null when there is none
};
