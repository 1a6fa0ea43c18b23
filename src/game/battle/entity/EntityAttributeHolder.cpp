#include "game/battle/entity/EntityAttributeHolder.h"

#include <algorithm>
#include <stdexcept>

#include "base/Contains.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/config/AttributeType.h"

// ---- Modifiers

Pooled<AttributeModifierInfo> AttributeModifierInfo::Create(AttributeType atType, AlgorithmType alType, float value,
                                                            std::string_view attFrom) {
  auto modifier = RecyclePool::Take<AttributeModifierInfo>();
  modifier->atType = atType;
  modifier->alType = alType;
  modifier->value = value;
  modifier->attFrom = attFrom;
  return modifier;
}

void AttributeModifierInfo::Clear() {
  atType = AttributeType::None;
  alType = AlgorithmType::plus;
  value = 0;
  attFrom.clear();
}

// ---- One attribute

static size_t HashOf(std::string_view from) { return std::hash<std::string_view>{}(from); }

bool EntityAttributeHolder::Add(Attribute& attribute, AlgorithmType alType, float value, std::string_view from) {
  if (alType < AlgorithmType::plus || alType > AlgorithmType::afterTimes) throw std::out_of_range("alType");
  if (alType == AlgorithmType::initial) {
    if (attribute.baseValue == value) return false;  // weapons write theirs again with every attack
    attribute.baseValue = value;
  } else {
    const size_t hash = HashOf(from);
    for (const Contribution& c : attribute.contributions)
      if (c.alType == alType && c.from == hash) return false;
    attribute.contributions.push_back({alType, hash, value});
  }
  return attribute.isDirty = true;
}

bool EntityAttributeHolder::Remove(Attribute& attribute, AlgorithmType alType, std::string_view from) {
  if (alType == AlgorithmType::initial) return Add(attribute, alType, 0, from);
  const size_t hash = HashOf(from);
  const auto isFrom = [&](const Contribution& c) { return c.alType == alType && c.from == hash; };
  if (!std::erase_if(attribute.contributions, isFrom)) return false;
  return attribute.isDirty = true;
}

float EntityAttributeHolder::ValueOf(const Attribute& attribute, float baseValue) {
  if (!attribute.isModifiable) return baseValue;
  float sums[5] = {};  // by algorithm
  for (const Contribution& c : attribute.contributions) sums[static_cast<int>(c.alType)] += c.value;
  auto sum = [&](AlgorithmType type) { return sums[static_cast<int>(type)]; };
  float value =
      (sum(AlgorithmType::afterPlus) + (baseValue + sum(AlgorithmType::plus)) * (1 + sum(AlgorithmType::times))) *
      (1 + sum(AlgorithmType::afterTimes));
  const Config::AttributeConfig* config = attribute.config;
  if (!config) return value;
  if (config->EnableLimitChangeMin) value = std::max(value, config->LimitChangeMin);
  if (config->EnableLimitChangeMax) value = std::min(value, config->LimitChangeMax);
  return value;
}

void EntityAttributeHolder::Compute(Attribute& attribute) {
  attribute.isDirty = false;
  attribute.value = ValueOf(attribute, attribute.baseValue);
}

// ---- All of an entity

Pooled<EntityAttributeHolder> EntityAttributeHolder::Create(EntityActorStateInfo* stateInfo) {
  auto holder = RecyclePool::Take<EntityAttributeHolder>();
  holder->stateInfo = stateInfo;
  return holder;
}

EntityAttributeHolder::Attribute* EntityAttributeHolder::Find(AttributeType type) const {
  const int place = places[static_cast<size_t>(type)];
  return place ? &attributes[place - 1] : nullptr;
}

EntityAttributeHolder::Attribute& EntityAttributeHolder::GetOrAdd(AttributeType type) {
  if (Attribute* found = Find(type)) return *found;
  if (count == attributes.size()) attributes.emplace_back();
  places[static_cast<size_t>(type)] = static_cast<uint8_t>(++count);
  Attribute& added = attributes[count - 1];
  added.config = Tables::TbAttributeConfig.GetOrDefault(type);
  added.isDirty = true;  // the limits may exclude 0
  return added;
}

void EntityAttributeHolder::AddAttribute(AttributeType attributeType, AlgorithmType alType, float value,
                                         std::string_view valueFrom) {
  if (Add(GetOrAdd(attributeType), alType, value, valueFrom)) AttributeChange(attributeType);
}

void EntityAttributeHolder::RemoveAttribute(AttributeType attributeType, AlgorithmType alType,
                                            std::string_view valueFrom) {
  Attribute* attribute = Find(attributeType);
  if (attribute && Remove(*attribute, alType, valueFrom)) AttributeChange(attributeType);
}

void EntityAttributeHolder::SetBaseValue(AttributeType attributeType, float value) {
  Add(GetOrAdd(attributeType), AlgorithmType::initial, value, {});
}

void EntityAttributeHolder::AddByModifier(AttributeModifierInfo& modifier) {
  Attribute& attribute = GetOrAdd(modifier.atType);
  if (Contains(attribute.modifiers, &modifier)) return;
  std::erase(attribute.modifiers, nullptr);  // those that their owners released
  attribute.modifiers.push_back(&modifier);
  if (Add(attribute, modifier.alType, modifier.value, modifier.attFrom)) AttributeChange(modifier.atType);
}

void EntityAttributeHolder::RemoveByModifier(AttributeModifierInfo& modifier) {
  Attribute* attribute = Find(modifier.atType);
  if (!attribute || !std::erase(attribute->modifiers, &modifier)) return;
  if (Remove(*attribute, modifier.alType, modifier.attFrom)) AttributeChange(modifier.atType);
}

void EntityAttributeHolder::MarkAttributeAsModifiable(AttributeType attributeType) {
  const bool existed = Find(attributeType);
  Attribute& attribute = GetOrAdd(attributeType);
  attribute.isModifiable = attribute.isDirty = true;
  if (existed) AttributeChange(attributeType);
}

void EntityAttributeHolder::MarkAttributeAsUnmodifiable(AttributeType attributeType) {
  Attribute& attribute = GetOrAdd(attributeType);
  if (attribute.isDirty) Compute(attribute);
  attribute.isModifiable = false;
}

int EntityAttributeHolder::GetAttValue(AttributeType attributeType, int defaultValue) const {
  if (!Find(attributeType)) return defaultValue;
  const float value = GetAttValueF(attributeType);
  return value >= 0 ? CeilToInt(value) : FloorToInt(value);
}

float EntityAttributeHolder::GetAttValueWith(AttributeType attributeType, float moreBase) const {
  const Attribute* attribute = Find(attributeType);
  return attribute ? ValueOf(*attribute, attribute->baseValue + moreBase) : moreBase;
}

float EntityAttributeHolder::GetArmour() const {
  constexpr float Most = 0.8f;
  const float base = GetAttValueF(AttributeType::baseDefense), ratio = GetAttValueF(AttributeType::defense);
  return std::min(base > 0 ? base * (1 + ratio) : ratio, Most);
}

void EntityAttributeHolder::AttributeChange(AttributeType type) {
  EntityTargetable* actor = stateInfo ? stateInfo->entityTargetable.Get() : nullptr;
  if (actor && actor->Available()) actor->UpdateAttribute(type);
}

void EntityAttributeHolder::Clear() {
  for (size_t i = 0; i < count; i++) {
    Attribute& attribute = attributes[i];
    attribute.contributions.clear();
    attribute.modifiers.clear();
    attribute.value = attribute.baseValue = 0;
    attribute.isModifiable = true;
    attribute.isDirty = false;
    attribute.config = nullptr;
  }
  std::ranges::fill(places, uint8_t{0});
  count = 0;
  stateInfo = nullptr;
}
