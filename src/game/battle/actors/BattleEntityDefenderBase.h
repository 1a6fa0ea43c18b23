#pragma once
// Actors of the player's side: buildings on their slots, summons, the hero.
#include "game/battle/actors/WalkingActor.h"
#include "game/config/BattleEnums.h"

enum class AttributeType;

class BattleEntityDefenderBase : public EntityTargetable {
 public:
  PlaceHolderType placeHolderType = PlaceHolderType::None;  // of its slot

  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void InitLogicTag() override;
  void BattleWaveEnd() override;  // heals, except in tower stages
  void SetAttackRadius(float atkRadius) override;

 private:
  void OnPlaceHolderPropertyChange(BattleEntityPlaceHolder* slot);
  virtual void Grow() {}  // after a card for its slot
};

class BattleEntityBuildingBase : public BattleEntityDefenderBase {
 public:
  bool IsStatic() const override { return true; }
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void InitLogicTag() override;
  void InitProperty() override;
  void HurtColorAni() override;
  void Dead() override;

 private:
  void AddTowerUpgrade();
  void OnHeroDead();  // adds Run().UnmannedAffixBeanList, except to traps
  void OnHeroReborn();
  void Add(AttributeType type, AlgorithmType algorithm, float value, const char* source,
           std::vector<Pooled<AttributeModifierInfo>>& to);
  void Withdraw(std::vector<Pooled<AttributeModifierInfo>>& from);
  std::vector<Pooled<AttributeModifierInfo>> upgrades, unmanned;
};

class BattleEntityBuildingBaseCamp : public BattleEntityBuildingBase {
 public:
  void InitLogicTag() override;
  void Dead() override;  // the battle is lost
};

class BattleEntityBuildingTower : public BattleEntityBuildingBase {
 public:
  float weaponSize = 1;  // of the figure only: a muzzle that moved would change where shots go
  RECORD_OF(BattleEntityBuildingTower, EntityTargetable, weaponSize)

  void OnAttached(EntityLogic& child, Node& at, Referable* userData) override;
  void OnShow(Recyclable* userData) override;
  void InitLogicTag() override;
  void Dead() override;

 private:
  void Grow() override;
};

// Fights for the hero; copies its attack and health when shown.
class BattleEntitySummonBase : public WalkingActor {
 public:
  void InitLogicTag() override;
  void InitProperty() override;
  void SetAttackRadius(float atkRadius) override;
};
