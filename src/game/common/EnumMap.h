#pragma once
// How the enumerations of battle belong together: an element, its kind of damage, and the attributes that raise or
// lower it.
#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "base/ClassName.h"
#include "base/Format.h"
#include "base/Record.h"

enum class AttributeType;
enum class DamageTag;
enum class ElementType;

namespace Util::EnumMap {
// None for everything that has no counterpart.
ElementType GetElementTypeByDamageTag(DamageTag tag);
DamageTag GetDamageTagByElementType(ElementType elementType);
AttributeType GetElementRateAttributeTypeByElementType(ElementType elementType);
AttributeType GetElementResistanceTypeByElementType(ElementType elementType);
AttributeType GetElementDefenseTypeByElementType(ElementType elementType);
// These throw std::out_of_range for a value that is no DamageTag.
AttributeType GetDamageRatioAttributeTypeByDamageTag(DamageTag damageTag);
AttributeType GetDefenseAttributeTypeByDamageTag(DamageTag damageTag);

// The value of the same name in another enumeration: Convert<TaskConditionType>(WeaponSubType::Bow). One without a name
// keeps its number.
template <class Target, class Source>
Target Convert(Source sourceValue, bool ignoreCase = false) {
  const std::string_view name = EnumName(sourceValue);
  if (name.empty()) return static_cast<Target>(sourceValue);
  auto isSame = [&](char a, char b) { return a == b || (ignoreCase && std::tolower(a) == std::tolower(b)); };
  for (const EnumItem& item : EnumItems(Target{}))
    if (std::ranges::equal(item.name, name, isSame)) return static_cast<Target>(item.value);
  throw std::invalid_argument(FormatText("无法将 {0}.{1} 转换为 {2}，请检查枚举项名称是否一致。",
                                         ClassName(typeid(Source)), name, ClassName(typeid(Target))));
}
}  // namespace Util::EnumMap
