#pragma once
// An enemy. It walks to the camp, attacks what it meets on the way, and drops experience. Stage and wave strengthen it.
#include "game/battle/actors/WalkingActor.h"

class BattleEntityAttackerBase : public WalkingActor {
 public:
  void OnShow(Recyclable* userData) override;
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void InitLogicTag() override;
  void InitProperty() override;
  void TargetChanged() override;
  bool Teleport(Vec3 position) override;
  void Dead() override;
  void ShowParticle();
  static bool IsEndlessMode();  // there the enemies attack the hero instead of the camp

 private:
  void BreakThrough();
  void HandleDeath(Vec3 place);                       // experience, loot, and the event of its death
  const Config::EnemyExpWeight* enemyInfo = nullptr;  // null when it has no row
};

class TestAttacker : public BattleEntityAttackerBase {};  // the one that templates use
