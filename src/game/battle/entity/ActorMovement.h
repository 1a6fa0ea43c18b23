#pragma once
// How the hero walks: steered by the on-screen joystick, in fixed steps, facing its target.
#include <memory>
#include <stdexcept>

#include "engine/Component.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/CharacterController.h"

class EntityTargetable;

class IActorMovement {
 public:
  bool IsMounted = false;
  virtual bool IsMoving() const = 0;
  virtual float GetSpeed() const = 0;  // metres a second
  virtual void SetSpeed(float speed) = 0;
  virtual float GetNormalizedSpeed() const = 0;  // how far the joystick is pushed: 0 to 1
  virtual Vec2 GetDirection() const = 0;         // x to the right, y away from the camera
  virtual Quat GetTargetRotation() const = 0;
  virtual void UpdateMovement() = 0;
  virtual void UpdateRotation() = 0;
  virtual void SetPosition(Vec3 position) = 0;
  virtual void SetTarget(EntityTargetable* target) = 0;  // to face; null: the way it walks
  virtual void ForceMove(Vec3 velocity) = 0;             // for one fixed step
  virtual void EnableMove() = 0;
  virtual void DisableMove() = 0;

 protected:
  ~IActorMovement() = default;
};

// The node stands at the walker's feet.
class CharacterControllerMovement : public Component, public IActorMovement {
 public:
  float radius = 0.4f, height = 1.6f;
  float rotateSpeed = 360;  // degrees a second
  float gravity = 20;
  bool CheckGround = false;  // stops before edges without ground below
  bool EnableGravity = true;
  RECORD(CharacterControllerMovement, radius, height, rotateSpeed, gravity, CheckGround)

  bool IsMoving() const override;
  float GetSpeed() const override { return moveSpeed; }
  void SetSpeed(float speed) override { moveSpeed = speed; }
  float GetNormalizedSpeed() const override;
  Vec2 GetDirection() const override;
  Quat GetTargetRotation() const override;
  void UpdateMovement() override;
  void UpdateRotation() override;
  void SetPosition(Vec3 position) override;
  void SetTarget(EntityTargetable* target) override;
  void ForceMove(Vec3 velocity) override;
  void EnableMove() override { _isEnableMove = true; }
  void DisableMove() override { _isEnableMove = false; }
  void ResetMovementState();               // allows it to move, and drops its speed
  void ForceResetPosition(Vec3 position);  // ignored while it is disabled
  bool IsPlayerStuck() const;              // pushes against something less than a metre ahead
  void CheckAndFixStuckInGround();         // lifts one that cannot move, at most twice a second

  void Enabled() override;
  void Disabled() override;
  void FixedUpdate() override;

 private:
  bool IsGrounded(Vec3 velocity) const;
  bool IsPushing() const;  // on the ground, with the joystick
  Vec3 Middle() const;     // of the capsule
  void Walk(Vec3 velocity, bool falls);
  std::unique_ptr<CharacterController> _characterController;
  Ref<EntityTargetable> currentTarget;
  float moveSpeed = 5;
  bool _isEnableMove = true;
  double _lastGroundCheckTime = 0;  // game time
};

// For actors with a Walker: walks to a given point.
class NavmeshAgentMovement : public Component, public IActorMovement {
 public:
  void SetTarget(Vec3 point) { walker->Agent().SetDestination(point); }
  bool IsMoving() const override { return false; }
  float GetSpeed() const override { return walker->Agent().speed; }
  void SetSpeed(float speed) override { walker->Agent().speed = speed; }
  Vec2 GetDirection() const override;
  void SetPosition(Vec3 position) override;
  void SetTarget(EntityTargetable*) override {}
  float GetNormalizedSpeed() const override { NotImplemented(); }
  Quat GetTargetRotation() const override { NotImplemented(); }
  void UpdateMovement() override { NotImplemented(); }
  void UpdateRotation() override { NotImplemented(); }
  void ForceMove(Vec3) override { NotImplemented(); }
  void EnableMove() override { NotImplemented(); }
  void DisableMove() override { NotImplemented(); }

  void Enabled() override;

 private:
  [[noreturn]] static void NotImplemented() {
    throw std::logic_error("actors with a Walker do not support this call: the Walker moves them");
  }
  Ref<Walker> walker;
};

// Switches the hero's model between standing and running.
class PlayerAnimator : public Component {
 public:
  Ref<Animator> ActorAnimator;  // of the model; set by PlayerSkin
  void Move() { Set(true); }
  void Idle() { Set(false); }
  void Enabled() override { Idle(); }

 private:
  void Set(bool isMoving);
  bool currentIsMoving = false;
};
