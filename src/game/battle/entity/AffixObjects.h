#pragma once
// The kinds of affix objects (player/AffixData.h), and the record of an active one.
#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/entity/EntityActorStateInfo.h"
#include "game/config/Affix.h"
#include "game/config/AttributeType.h"
#include "game/player/AffixData.h"

// Changes an attribute of an actor for good.
class AttributeAffix : public Affix {
 public:
  AttributeType attType = AttributeType::None;
  AlgorithmType alType = AlgorithmType::plus;
  float value = 0;
  ::ShowFormat showFormat = ShowFormat::None;
  RECORD_OF(AttributeAffix, Affix, attType, alType, value, showFormat)

  float GetValue() const override { return value; }
  using Affix::TriggerAffix;
  void TriggerAffix(Referable& target, int stackCount) const override;  // the target is a state record
};

class EffectAffixBase : public Affix {
 public:
  int effectType = 0;
  bool haveCustomValue = false;
  float value = 0;
  ::ShowFormat showFormat = ShowFormat::None;
  bool haveSkill = false;
  std::string skillName;
  std::vector<std::string> affixList;
  RECORD_OF(EffectAffixBase, Affix, effectType, haveCustomValue, value, showFormat, haveSkill, skillName, affixList)
};
class HpRecoverAffix : public EffectAffixBase {};

// Holds one row of the table, at its first level.
class BuffObj : public Component {
 public:
  int level = -1;
  const Config::AffixBaseInfo* affixInfo = nullptr;
  const Config::AffixBean* currentAffixData = nullptr;
  void Init(const Config::AffixBaseInfo& affix);  // throws std::out_of_range for a weapon action or a card
};

class TempAffixInfo : public Recyclable {
 public:
  Pooled<::AddAffixInfo> AddAffixInfo;
  const Affix* affix = nullptr;
  int affixId = 0;
  std::string affixName;
  float leftTime = 0;  // seconds
  int stackCount = 0;
  Ref<EntityActorStateInfo> stateInfo;

  static Pooled<TempAffixInfo> Create(int affixId, Pooled<::AddAffixInfo> request, EntityActorStateInfo& stateInfo);
  void TriggerAffix(DamageInfo& hit) const;
  void Clear() override;
};
