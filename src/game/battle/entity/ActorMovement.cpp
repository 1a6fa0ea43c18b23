#include "game/battle/entity/ActorMovement.h"

#include "base/Time.h"
#include "engine/Node.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/GameConstant.h"
#include "game/common/JoystickControl.h"

REGISTER(Component, CharacterControllerMovement);
REGISTER(Component, NavmeshAgentMovement);
REGISTER(Component, PlayerAnimator);

// ---- The hero, moved with the joystick

static const uint32_t Solid = MaskOf(GameConstant::LayerMask::Ground) | MaskOf(GameConstant::LayerMask::Wall);

void CharacterControllerMovement::Enabled() {
  EnableGravity = true;
  _characterController = std::make_unique<CharacterController>(
      Physics::World(), CharacterController::Settings{radius, height, 0, Solid}, Middle());
}

void CharacterControllerMovement::Disabled() { _characterController = nullptr; }

void CharacterControllerMovement::FixedUpdate() {
  UpdateRotation();
  UpdateMovement();
}

Vec3 CharacterControllerMovement::Middle() const { return GetNode().WorldPosition() + Vec3{0, height / 2, 0}; }

bool CharacterControllerMovement::IsMoving() const {
  const JoystickControl* joystick = JoystickControl::Instance();
  return joystick && joystick->IsDrag();
}

float CharacterControllerMovement::GetNormalizedSpeed() const {
  const JoystickControl* joystick = JoystickControl::Instance();
  return joystick ? joystick->mValue : 0;
}

Vec2 CharacterControllerMovement::GetDirection() const {
  const JoystickControl* joystick = JoystickControl::Instance();
  return joystick ? joystick->mDirection : Vec2{};
}

void CharacterControllerMovement::SetTarget(EntityTargetable* target) { currentTarget = target; }

Quat CharacterControllerMovement::GetTargetRotation() const {
  if (currentTarget && currentTarget->Visible())
    return Quat::LookRotation((currentTarget->TargetPos() - GetNode().WorldPosition()).OnGround());
  const Vec2 direction = GetDirection();
  return Quat::LookRotation({direction.x, 0, direction.y});
}

// Without a target and with the stick at rest the hero keeps its direction.
void CharacterControllerMovement::UpdateRotation() {
  const bool hasTarget = currentTarget && currentTarget->Visible();
  if (!_isEnableMove || (!hasTarget && GetDirection() == Vec2{})) return;
  GetNode().SetRotation(RotateTowards(GetNode().Rotation(), GetTargetRotation(), rotateSpeed * FrameTime::FixedStep));
}

void CharacterControllerMovement::UpdateMovement() {
  if (!_isEnableMove) return;
  const Vec2 direction = GetDirection();
  const Vec3 velocity = Vec3{direction.x, 0, direction.y} * moveSpeed;
  if (CheckGround && direction != Vec2{} && !IsGrounded(velocity)) return;
  Walk(velocity, EnableGravity);
}

void CharacterControllerMovement::ForceMove(Vec3 velocity) { Walk(velocity, false); }

void CharacterControllerMovement::Walk(Vec3 velocity, bool falls) {
  constexpr float seconds = FrameTime::FixedStep;
  CharacterController& body = *_characterController;
  if (Distance(body.Position(), Middle()) > 1e-3f) body.Place(Middle());  // the node was moved elsewhere
  if (falls && body.IsOnGround()) {
    body.SimpleMove(velocity, seconds);
  } else {
    if (falls) velocity.y = body.Velocity().y - gravity * seconds;
    body.Move(velocity * seconds, seconds);
  }
  GetNode().SetWorldPosition(body.Position() - Vec3{0, height / 2, 0});
}

// Whether there is ground where the hero will be in 0.3 s.
bool CharacterControllerMovement::IsGrounded(Vec3 velocity) const {
  constexpr float rayLength = 3;
  const Vec3 origin = GetNode().WorldPosition() + Vec3{0, 1, 0} + velocity * 0.3f;
  return static_cast<bool>(
      Physics::World().Raycast(origin, {0, -1, 0}, rayLength, {MaskOf(GameConstant::LayerMask::Ground)}));
}

void CharacterControllerMovement::SetPosition(Vec3 position) { GetNode().SetWorldPosition(position); }

void CharacterControllerMovement::ForceResetPosition(Vec3 position) {
  if (_characterController) SetPosition(position);
}

void CharacterControllerMovement::ResetMovementState() {
  EnableMove();
  if (_characterController) Enabled();
}

// ---- Getting stuck

bool CharacterControllerMovement::IsPushing() const {
  return _characterController && _characterController->IsOnGround() && GetDirection().Length() > 0.1f;
}

bool CharacterControllerMovement::IsPlayerStuck() const {
  const Vec3 origin = GetNode().WorldPosition() + Vec3{0, 0.5f, 0};
  return IsPushing() && Physics::World().Raycast(origin, GetNode().Forward(), 1, {Solid});
}

void CharacterControllerMovement::CheckAndFixStuckInGround() {
  constexpr float Interval = 0.5f, Slowest = 0.1f;  // seconds, metres a second
  if (!_characterController || Time.game - _lastGroundCheckTime < Interval) return;
  _lastGroundCheckTime = Time.game;
  if (!IsPushing() || _characterController->Velocity().Length() > Slowest) return;
  const Vec3 origin = GetNode().WorldPosition() + Vec3{0, 0.1f, 0};
  const QueryHit ground = Physics::World().Raycast(origin, {0, -1, 0}, 2, {MaskOf(GameConstant::LayerMask::Ground)});
  if (ground && ground.distance < 0.2f) SetPosition(GetNode().WorldPosition() + Vec3{0, 0.4f - ground.distance, 0});
}

// ---- Actors with a Walker

void NavmeshAgentMovement::Enabled() { walker = GetNode().Get<Walker>(); }

Vec2 NavmeshAgentMovement::GetDirection() const {
  const Vec3 velocity = walker->Agent().Velocity();
  return {velocity.x, velocity.z};
}

void NavmeshAgentMovement::SetPosition(Vec3 position) { GetNode().SetWorldPosition(position); }

// ---- The model

void PlayerAnimator::Set(bool isMoving) {
  if (currentIsMoving == isMoving || !ActorAnimator) return;
  currentIsMoving = isMoving;
  ActorAnimator->SetBool("IsMove", isMoving);
}
