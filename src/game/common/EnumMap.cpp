#include "game/common/EnumMap.h"

#include "game/config/AttributeType.h"
#include "game/config/BattleEnums.h"

namespace {
struct Element {
  ElementType type;
  DamageTag tag;
  AttributeType rate, resistance;
};
constexpr Element NoElement{};
constexpr Element Elements[] = {
    {ElementType::Thunder, DamageTag::Thunder, AttributeType::thunderRate, AttributeType::thunderResistance},
    {ElementType::Fire, DamageTag::Fire, AttributeType::fireRate, AttributeType::fireResistance},
    {ElementType::Water, DamageTag::Water, AttributeType::waterRate, AttributeType::waterResistance},
    {ElementType::Wind, DamageTag::Wind, AttributeType::windRate, AttributeType::windResistance},
    {ElementType::Knife, DamageTag::Knife, AttributeType::knifeRate, AttributeType::knifeResistance},
};
template <class K>
const Element& ElementOf(K Element::* key, K value) {
  auto found = std::ranges::find(Elements, value, key);
  return found == std::end(Elements) ? NoElement : *found;
}

struct Damage {
  AttributeType ratio = AttributeType::None, defense = AttributeType::None;
};
Damage DamageOf(DamageTag damageTag) {
  using enum AttributeType;
  switch (damageTag) {
    case DamageTag::None:
    case DamageTag::TowerAction:
    case DamageTag::All:
      return {};
    case DamageTag::Skill:
      return {skillDmgRatio};
    case DamageTag::Action:
      return {actionDmgRatio};
    case DamageTag::Healing:
      return {healingDmgRatio};
    case DamageTag::Element:
      return {elementDmgRatio};
    case DamageTag::Thunder:
      return {thunderDmgRatio, defenseThunder};
    case DamageTag::Fire:
      return {fireDmgRatio, defenseFire};
    case DamageTag::Water:
      return {waterDmgRatio, defenseWater};
    case DamageTag::Wind:
      return {windDmgRatio, defenseWind};
    case DamageTag::Knife:
      return {knifeDmgRatio, defenseKnife};
    case DamageTag::Melee:
      return {meleeDmgRatio, defense};
    case DamageTag::Range:
      return {rangeDmgRatio, defense};
    case DamageTag::Dot:
      return {dotDmgRatio};
    case DamageTag::Burn:
      return {burnDmgRatio};
    case DamageTag::Tear:
      return {tearDmgRatio};
  }
  throw std::out_of_range(FormatText("damageTag: {0}", static_cast<int>(damageTag)));
}
}  // namespace

namespace Util::EnumMap {
ElementType GetElementTypeByDamageTag(DamageTag tag) { return ElementOf(&Element::tag, tag).type; }
DamageTag GetDamageTagByElementType(ElementType elementType) { return ElementOf(&Element::type, elementType).tag; }
AttributeType GetElementRateAttributeTypeByElementType(ElementType elementType) {
  return ElementOf(&Element::type, elementType).rate;
}
AttributeType GetElementResistanceTypeByElementType(ElementType elementType) {
  return ElementOf(&Element::type, elementType).resistance;
}
AttributeType GetElementDefenseTypeByElementType(ElementType elementType) {
  return DamageOf(GetDamageTagByElementType(elementType)).defense;
}
AttributeType GetDamageRatioAttributeTypeByDamageTag(DamageTag damageTag) { return DamageOf(damageTag).ratio; }
AttributeType GetDefenseAttributeTypeByDamageTag(DamageTag damageTag) { return DamageOf(damageTag).defense; }
}  // namespace Util::EnumMap
