#pragma once
// The numbers of an entity: attack, health, speed and the other values of AttributeType. Each is built from a base
// value and from what weapons, cards, buffs and affixes add under a name of their own:
//
//   (afterPlus + (initial + plus) * (1 + times)) * (1 + afterTimes), within the limits of TbAttributeConfig
//
// It is computed on the first read after a change.
#include <string>
#include <vector>

#include "framework/RecyclePool.h"
#include "game/config/BattleEnums.h"
#include "game/config/GlobalConfig.h"

enum class AttributeType;
class EntityActorStateInfo;

// A contribution that its owner keeps while it is applied. `attFrom` must be unique to the owner: contributions of one
// source to the same attribute with the same `alType` count once, and are removed together.
struct AttributeModifierInfo : Recyclable {
  AttributeType atType{};
  AlgorithmType alType = AlgorithmType::plus;
  float value = 0;
  std::string attFrom;

  static Pooled<AttributeModifierInfo> Create(AttributeType atType, AlgorithmType alType, float value,
                                              std::string_view attFrom);
  void Clear() override;
};

class EntityAttributeHolder : public Recyclable {
 public:
  // With a state record, every change calls EntityTargetable::UpdateAttribute of its actor if the actor is shown.
  static Pooled<EntityAttributeHolder> Create(EntityActorStateInfo* stateInfo = nullptr);

  // `initial` replaces the base value. Of each other `alType` a source adds one value: a second one is ignored.
  void AddAttribute(AttributeType attributeType, AlgorithmType alType, float value, std::string_view valueFrom);
  void RemoveAttribute(AttributeType attributeType, AlgorithmType alType, std::string_view valueFrom);
  void SetBaseValue(AttributeType attributeType, float value);  // as `initial`, but without a call to the actor
  void AddByModifier(AttributeModifierInfo& modifier);
  void RemoveByModifier(AttributeModifierInfo& modifier);

  // An unmodifiable attribute keeps its value until the next change, and is its base value from then on.
  void MarkAttributeAsUnmodifiable(AttributeType attributeType);
  void MarkAttributeAsModifiable(AttributeType attributeType);

  float GetAttValueF(AttributeType attributeType, float defaultValue = 0) const {
    const int place = places[static_cast<size_t>(attributeType)];
    if (!place) return defaultValue;
    Attribute& attribute = attributes[place - 1];
    if (attribute.isDirty) Compute(attribute);
    return attribute.value;
  }
  int GetAttValue(AttributeType attributeType, int defaultValue = 0) const;  // away from zero: 2.1 gives 3
  // The value with `moreBase` added to the base: so the owner's affixes also raise an attack's own chance.
  float GetAttValueWith(AttributeType attributeType, float moreBase) const;
  float GetArmour() const;  // the share by which it reduces hits without elements

  void Clear() override;

 private:
  struct Contribution {
    AlgorithmType alType;
    size_t from;  // hash of the source's name
    float value;
  };
  struct Attribute {
    float value = 0, baseValue = 0;
    bool isModifiable = true, isDirty = false;
    const Config::AttributeConfig* config = nullptr;
    std::vector<Contribution> contributions;
    std::vector<Ref<AttributeModifierInfo>> modifiers;
  };
  static constexpr size_t MaxTypes = 128;  // values of AttributeType

  Attribute* Find(AttributeType type) const;
  Attribute& GetOrAdd(AttributeType type);
  // Whether something changed.
  static bool Add(Attribute& attribute, AlgorithmType alType, float value, std::string_view from);
  static bool Remove(Attribute& attribute, AlgorithmType alType, std::string_view from);
  static float ValueOf(const Attribute& attribute, float baseValue);
  static void Compute(Attribute& attribute);
  void AttributeChange(AttributeType type);

  Ref<EntityActorStateInfo> stateInfo;
  uint8_t places[MaxTypes] = {};              // in `attributes`, from 1; 0: the entity has no such attribute
  mutable std::vector<Attribute> attributes;  // the first `count` are in use, the others keep their memory
  size_t count = 0;
};
