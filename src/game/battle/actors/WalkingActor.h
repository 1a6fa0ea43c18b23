#pragma once
// What enemies and summons have in common: they walk to their target, stop within reach of it, and look for another
// place when others block the way.
#include "engine/animation/Animator.h"
#include "engine/navigation/Walkers.h"
#include "game/battle/entity/EntityTargetable.h"

class WalkingActor : public EntityTargetable {
 public:
  NavigationAgent& Agent() const { return walker->Agent(); }

  void OnInit(Recyclable* userData) override;
  void OnShow(Recyclable* userData) override;  // with a BattleEntityAttackerInfo
  void OnHide(bool isShutdown) override;
  void OnUpdate(float elapsed, float realElapsed) override;
  void SetAttackRadius(float atkRadius) override;
  void SetMoveSpeed() override;
  void MoveBy(Vec3 way) override { Agent().Move(way); }
  bool Teleport(Vec3 position) override;
  void StopMove(StopMoveTag stopTag) override;
  void ResumeMove(StopMoveTag stopTag) override;
  void PlayAttackAni(const std::string& aniName, float attackTime, bool isLockRotate) override;
  void UpdateHitBack(float deltaTime) override;
  void PlayHurtAni() override;
  void PlayModelFly() override;
  void OnControlTypeChange(ControlType controlType) override;

  Vec3 SetDestPos(const EntityTargetable& target);                   // goes to a random place within reach of it
  Vec3 CalculateBackPosition(const EntityTargetable& target) const;  // a place on its far side

 protected:
  void TurnTo(const EntityTargetable& target);  // goes there; repaths only when it moves, or after a while
  bool CheckAttackCondition() const;
  bool IsInReach(const EntityTargetable& target) const;
  float controlSpeedRatio = 1;  // 0 while a control effect holds or throws it

 private:
  void UpdatePath(float elapsed);
  void Remember(const EntityTargetable& target);
  void Stand(float elapsed);
  void SetDestination(Vec3 point);
  Task<> EndAttackAni(float attackTime);
  void Freeze(bool isFrozen);

  Ref<Walker> walker;
  Ref<Animator> mAnimator;
  Vec3 _lastTargetPosition;
  double _lastPathUpdateTime = 0;  // game time
  bool isFrozen = false;
};
