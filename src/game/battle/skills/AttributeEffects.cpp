// Effects that change numbers of their owner: for a while, until their condition ends, or as long as they are there.
#include "game/battle/contracts/ContractController.h"
#include "game/battle/skills/EffectSkill.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/player/CalcAttributeData.h"

namespace {
// Common base. TriggerOff withdraws all that the effect has applied.
class AttributeEffectBase : public EffectSkillBase {
 public:
  void TriggerOff() override {
    timer.Cancel();
    Withdraw();
  }
  void OnAdd() override { TriggerEffect(nullptr); }
  void OnRemove() override { TriggerOff(); }

 protected:
  using SkillBase::Apply;
  void Apply(const Config::AffixBean& bean, float value, const std::string& source) {
    Apply(bean.AttributeType, bean.Algorithm, value, source);
  }
  void StartTimer(float seconds) {  // restarts a running one; 0: no end
    timer.Cancel();
    if (seconds > 0) EndLater(seconds);
  }

 private:
  Task<> EndLater(float seconds) {
    co_await CancelWith(&timer);
    co_await Delay(seconds);
    TriggerOff();
  }
  Cancellation timer;
};

// ---- Numbers of the tables

class EffectAttribute : public AttributeEffectBase {
 public:
  void TriggerEffect(DamageInfo*) override {
    TriggerOff();
    Apply(*currentAffixBean, currentAffixBean->AttrValue, SourceText());
    StartTimer(currentAffixBean->Duration);
  }
};
REGISTER(Component, EffectAttribute);

class EffectAttributes : public AttributeEffectBase {
 public:
  void TriggerEffect(DamageInfo*) override {
    TriggerOff();
    const float times = Times();
    for (const Config::AffixBaseInfo* affix : currentAffixBean->TriggeredResName_Ref) {
      const Config::AffixBean& bean = affix->AffixData.at(0);
      Apply(bean, bean.AttrValue * times, affix->AffixResName + std::to_string(Id()));
    }
    StartTimer(currentAffixBean->Duration);
  }

 protected:
  virtual float Times() const { return 1; }
};
REGISTER(Component, EffectAttributes);

// More with each contract in force.
class EffectContractActiveAttributes : public EffectAttributes {
 protected:
  float Times() const override {
    const ContractController* contracts = ContractController::Instance.Get();
    return contracts ? static_cast<float>(contracts->GetActiveContractCount()) : 0;
  }
};
REGISTER(Component, EffectContractActiveAttributes);

// More with each coin in the purse.
class EffectCapital : public AttributeEffectBase {
 public:
  void TriggerEffect(DamageInfo*) override {
    TriggerOff();
    const Config::AffixBean& bean = *RelatedBeans().at(0);
    Apply(bean, bean.AttrValue * static_cast<float>(Run().Gold), SourceText());
    StartTimer(bean.Duration);
  }
  void OnAdd() override {}  // the refresh does it
  void RefreshSkillData() override {
    AttributeEffectBase::RefreshSkillData();
    if (currentAffixBean) TriggerEffect(nullptr);
  }
};
REGISTER(Component, EffectCapital);

// More each time, up to a limit. The count survives the end of the effect.
struct BladeOfFierceBattleData {
  float maxValue = 0;
  RECORD(BladeOfFierceBattleData, maxValue)
};
class EffectBladeOfFierceBattle : public EffectWith<BladeOfFierceBattleData, AttributeEffectBase> {
 public:
  void InitSkill() override {
    AttributeEffectBase::InitSkill();
    currentStack = 0;
  }
  void OnAdd() override { currentStack = 0; }
  void TriggerEffect(DamageInfo*) override {
    TriggerOff();
    currentStack++;
    const Config::AffixBean& bean = *RelatedBeans().at(0);
    const float most = ReadCustomData().maxValue;
    Apply(bean, std::min(most, bean.AttrValue * static_cast<float>(currentStack)), SourceText());
    StartTimer(bean.Duration);
  }

 private:
  int currentStack = 0;
};
REGISTER(Component, EffectBladeOfFierceBattle);

// ---- Numbers that add up with each trigger, until the time since the last one is over

struct StackAttributeData {
  AttributeType attributeType = AttributeType::None;
  AlgorithmType algorithm = AlgorithmType::plus;
  float value = 0;
  int stack = 0;  // how often at most; 0: once
  RECORD(StackAttributeData, attributeType, algorithm, value, stack)
};

// `Data` is one record or, with `isList`, several. Parsed only when the text has changed: hits trigger often.
template <class Data, bool isList>
class StackingEffect : public AttributeEffectBase {
 public:
  void TriggerEffect(DamageInfo*) override {
    if (!currentAffixBean || currentAffixBean->CustomData.empty() || !StateInfo()) return;
    try {
      Read();
      stacks.resize(entries.size());
      Withdraw();
      for (size_t i = 0; i < entries.size(); i++) {
        stacks[i] = std::min(stacks[i] + 1, std::max(entries[i].stack, 1));
        if (const std::optional<float> value = ValueOf(i))
          Apply(entries[i].attributeType, entries[i].algorithm, *value * static_cast<float>(stacks[i]), SourceText());
      }
      if (currentAffixBean->Duration > 0) StartTimer(currentAffixBean->Duration);
    } catch (const std::exception& e) {
      Log::Error("{} Error:{} {} Exception: {}", Class().name, FirstAffix(), currentAffixBean->CustomData, e.what());
    }
  }
  void TriggerOff() override {
    AttributeEffectBase::TriggerOff();
    stacks.clear();
  }
  void CheckCustomData(const Json& data) const override {
    if constexpr (isList)
      FromJsonStrictly<std::vector<Data>>(data);
    else
      FromJsonStrictly<Data>(data);
  }

 protected:
  virtual std::optional<float> ValueOf(size_t index) const = 0;
  std::vector<Data> entries;

 private:
  void Read() {
    if (currentAffixBean->CustomData == cachedCustomData) return;
    const Json json = Json::Parse(currentAffixBean->CustomData);
    if constexpr (isList)
      entries = FromJson<std::vector<Data>>(json);
    else
      entries = {FromJson<Data>(json)};
    cachedCustomData = currentAffixBean->CustomData;
  }
  std::string cachedCustomData;
  std::vector<int> stacks;
};

template <bool isList>
class StackAttributeEffect : public StackingEffect<StackAttributeData, isList> {
 protected:
  std::optional<float> ValueOf(size_t index) const override { return this->entries[index].value; }
};
class EffectStackAttribute : public StackAttributeEffect<false> {};
class EffectStackAttributes : public StackAttributeEffect<true> {};
REGISTER(Component, EffectStackAttribute);
REGISTER(Component, EffectStackAttributes);

// The values are those that were rolled for the piece of equipment.
template <bool isList>
class CalcAttributeEffect : public StackingEffect<CalcAttributeData, isList> {
 protected:
  std::optional<float> ValueOf(size_t index) const override {
    if (isList && index >= this->_customValueList.size()) {  // the others still count
      Log::Error("{} custom value missing at index {} for affix {}", this->Class().name, index, this->FirstAffix());
      return std::nullopt;
    }
    const float value = this->_customValueList.at(index);
    // Coins are rounded as on the card: attributes round up, and a "+1" of 1.2 would bring two.
    return this->entries[index].showFormat == ShowFormat::D ? static_cast<float>(RoundHalfEven(value)) : value;
  }
};
class EffectCalcAttribute : public CalcAttributeEffect<false> {};
class EffectCalcAttributes : public CalcAttributeEffect<true> {};
REGISTER(Component, EffectCalcAttribute);
REGISTER(Component, EffectCalcAttributes);

// ---- Numbers that nothing can change

struct UnchangeAttributeData {
  std::vector<AttributeType> atTypes;
  RECORD(UnchangeAttributeData, atTypes)
};
class EffectUnchangeAttribute : public EffectWith<UnchangeAttributeData, AttributeEffectBase> {
 public:
  void TriggerEffect(DamageInfo*) override {
    TriggerOff();
    if (!StateInfo()) return;
    _lastAttributeTypes = ReadCustomData().atTypes;
    for (AttributeType type : _lastAttributeTypes) StateInfo()->AttributeHolder->MarkAttributeAsUnmodifiable(type);
    StartTimer(currentAffixBean->Duration);
  }
  void TriggerOff() override {
    AttributeEffectBase::TriggerOff();
    if (StateInfo())
      for (AttributeType type : _lastAttributeTypes) StateInfo()->AttributeHolder->MarkAttributeAsModifiable(type);
    _lastAttributeTypes.clear();
  }

 private:
  std::vector<AttributeType> _lastAttributeTypes;
};
REGISTER(Component, EffectUnchangeAttribute);
}  // namespace
