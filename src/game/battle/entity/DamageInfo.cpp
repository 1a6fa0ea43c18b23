#include "game/battle/entity/EntityTargetable.h"

Pooled<DamageInfo> DamageInfo::Create(std::nullptr_t, EntityTargetable* target) {
  auto hit = RecyclePool::Take<DamageInfo>();
  hit->Targetter = target;
  return hit;
}

void DamageInfo::AddElementType(const std::vector<Config::ElementBean>& elements) {
  leaves = elements;
  ElementType.clear();
  for (const Config::ElementBean& element : elements) ElementType.push_back(element.ElementType);
}

void DamageInfo::Clear() {
  Attacker = nullptr;
  attackWeapon = nullptr;
  Targetter = nullptr;
  DamageTags.clear();
  ElementType.clear();
  leaves.clear();
  damageType = DamageType::None;
  hitDir = hitPosition = {};
  IsBlocked = IsCritical = false;
  Damage = CritDmg = 0;
  Impact = 0;
}
