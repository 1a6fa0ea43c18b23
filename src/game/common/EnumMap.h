#pragma once
// How the enumerations of battle belong together: an element, its kind of damage, and the attributes that raise or
// lower it.
enum class AttributeType;
enum class DamageTag;
enum class ElementType;

namespace Util::EnumMap {
// None for everything that has no counterpart.
DamageTag GetDamageTagByElementType(ElementType elementType);
AttributeType GetElementRateAttributeTypeByElementType(ElementType elementType);
AttributeType GetElementResistanceTypeByElementType(ElementType elementType);
AttributeType GetElementDefenseTypeByElementType(ElementType elementType);
// Throws std::out_of_range for a value that is no DamageTag.
AttributeType GetDamageRatioAttributeTypeByDamageTag(DamageTag damageTag);
}  // namespace Util::EnumMap
