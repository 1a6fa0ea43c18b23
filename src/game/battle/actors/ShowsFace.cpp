#include "game/battle/actors/ShowsFace.h"

#include <algorithm>
#include <cmath>

#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Camera.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"

REGISTER(Component, ShowsFace);

// `side` is where the camera is, in degrees from the actor's direction. A third of it is left, so that the player still
// sees where the actor goes. One that walks away shows no face anyway and turns less, down to 0 where left and right
// meet.
static float TurnTowards(float side) {
  constexpr float Most = 58, Behind = 120;
  const float leftToBack = (180 - std::abs(side)) / (180 - Behind);
  return std::clamp(side * .65f, -Most, Most) * std::min(1.f, leftToBack);
}

// The hero is round and its weapon shows where it aims: while it stands, its face is always seen. From behind it turns
// completely, so that left and right meet there too.
static float TurnStanding(float side) { return side * Lerp(.7f, 1.f, std::abs(side) / 180); }

void ShowsFace::Enabled() { turn = 0; }

void ShowsFace::LateUpdate() {
  const Camera* camera = Camera::Main();
  const auto* actor = GetNode().GetInParents<EntityTargetable>();
  if (!Animator::hasRenderer || !camera || !actor) return;
  const auto* movement = actor->GetNode().Get<CharacterControllerMovement>();
  const bool isHeroStanding = movement && !movement->IsMoving();
  const bool strikes = actor->AttachedWeapon && actor->AttachedWeapon->IsAttacking;
  const Vec3 toCamera = actor->GetNode().ToLocal(camera->GetNode().WorldPosition());
  const float side = Atan2(toCamera.x, toCamera.z) / DegreesToRadians;
  const float wanted = isHeroStanding ? TurnStanding(side) : strikes ? 0 : TurnTowards(side);
  constexpr float Seconds = 0.07f;  // to come closer by two thirds
  const float left = std::remainder(wanted - turn, 360.f);
  turn = wanted - left * std::exp(-Time.delta / Seconds);
  GetNode().SetRotation(Quat::AngleAxis(turn, {0, 1, 0}));
}
