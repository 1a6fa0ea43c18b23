#pragma once
// The weapon of a skill or a contract. It never attacks by itself and adds nothing to its owner; its numbers are those
// that the skill writes into `attributeHolders`, in place of the owner's.
//
//   weapon->attributeHolders[AttributeType::dmgRatio] = 1.2f;
//   weapon->RotateToTarget(*enemy);
//   weapon->AttackBySkill();
#include "base/OrderedMap.h"
#include "game/battle/weapons/RangeWeapon.h"

enum class AttributeType;

class BattleEntitySkillWeapon : public BattleEntityRangeWeaponBase {
 public:
  OrderedMap<AttributeType, float> attributeHolders;  // bullets read some of them too: radius, explosion, life

  void RotateToTarget(const EntityTargetable& target);  // at once
  int CalculateDmg() const override;
  bool CheckCritic() const override { return false; }

  void OnShow(Recyclable* userData) override;
  void InitLogicTag() override;

 protected:
  Task<> AddEquipAttribute() override { co_return; }
  void RemoveEquipAttribute() override {}
  void CheckAttack() override {}
  void NextWeaponAction() override;
  bool SetsAttackRadius() const override { return false; }

 private:
  // Passes the skill's number through the owner's attribute, so that affixes count; `otherwise` when it has set none.
  float Final(AttributeType type, float otherwise);
};
