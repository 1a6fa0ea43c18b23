#pragma once
// One hit. Its source fills it and hands it to the target, which computes the final damage:
//
//   auto hit = DamageInfo::Create(weapon, target);
//   hit->Damage = 12;
//   target->TakeDamage(std::move(hit));
#include <vector>

#include "base/Contains.h"
#include "framework/RecyclePool.h"
#include "game/config/BattleEnums.h"
#include "game/config/Weapon.h"

class BattleEntityWeaponBase;
class EntityTargetable;

struct DamageInfo : Recyclable {
  Ref<EntityTargetable> Attacker;  // holder of the weapon
  Ref<BattleEntityWeaponBase> attackWeapon;
  std::vector<DamageTag> DamageTags;         // each raises the damage by an attribute of the attacker
  std::vector<::ElementType> ElementType;    // each lowers it by a defence of the target
  std::vector<Config::ElementBean> leaves;   // elements that it may leave on the target, from the row of its attack
  DamageType damageType = DamageType::None;  // how the number looks; contracts check it too
  Vec3 hitDir;                               // from attacker to target
  Vec3 hitPosition;
  Ref<EntityTargetable> Targetter;  // the target
  bool IsBlocked = false;           // set by a shield: the hit ends there
  int Damage = 0;
  bool IsCritical = false;
  int CritDmg = 0;   // in place of Damage when critical
  float Impact = 0;  // strength of the knock-back

  template <class Weapon>
  static Pooled<DamageInfo> Create(Weapon* weapon, EntityTargetable* target) {
    auto hit = Create(nullptr, target);
    hit->attackWeapon = weapon;
    if (weapon) hit->Attacker = weapon->actor;
    return hit;
  }
  static Pooled<DamageInfo> Create(std::nullptr_t, EntityTargetable* target);

  // Weapons name the element of a hit by tags, debuffs by the damage type.
  bool IsOf(DamageTag element, DamageType kind) const { return damageType == kind || Contains(DamageTags, element); }

  // These replace the previous values.
  void AddDamageTags(const std::vector<DamageTag>& tags) { DamageTags = tags; }
  void AddElementType(const std::vector<::ElementType>& elements) { ElementType = elements; }
  void AddElementType(const std::vector<Config::ElementBean>& elements);
  void Clear() override;
};
