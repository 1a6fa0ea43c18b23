// Components on the models of weapons and their owners, which take part in attacks.
#include <cmath>
#include <limits>

#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Paint.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/common/JoystickControl.h"

namespace {
float Normalised(float angle) { return std::remainder(angle, 360.f); }  // -180 to 180

// Clamps to the arc from min to max, which may cross 180.
float ClampAngle(float angle, float min, float max) {
  angle = Normalised(angle);
  min = Normalised(min);
  max = Normalised(max);
  if (min <= max) return std::clamp(angle, min, max);
  if (angle >= min || angle <= max) return angle;
  return min - angle < angle - max ? min : max;
}

// The player turns the gun with the stick while it attacks, from its third frame on.
class TowerControllerMovement : public IWeaponAdapter {
 public:
  Vec2 RotateXMinMax, RotateYMinMax;  // how far it may lean and turn from where it looked at first, in degrees
  float rotateSpeed = 360;            // degrees a second
  RECORD(TowerControllerMovement, RotateXMinMax, RotateYMinMax, rotateSpeed)

  void Started() override { initial = curLocalEuler = GetNode().Rotation().Euler(); }
  void Update() override {
    JoystickControl* stick = Time.frame >= activeFrom ? JoystickControl::Instance() : nullptr;
    if (!stick || stick->mDirection == Vec2{}) return;
    const Vec2 way = stick->mDirection * (rotateSpeed * static_cast<float>(Time.delta));
    curLocalEuler.x = ClampAngle(curLocalEuler.x - way.y, initial.x + RotateXMinMax.x, initial.x + RotateXMinMax.y);
    curLocalEuler.y = ClampAngle(curLocalEuler.y + way.x, initial.y + RotateYMinMax.x, initial.y + RotateYMinMax.y);
    GetNode().SetRotation(Quat::FromEuler(curLocalEuler));
  }
  void AttackStart() override {
    if (JoystickControl* stick = JoystickControl::Instance()) stick->CancelTouch();
    const EntityTargetable* hero = BattleHero();
    if (hero) GetNode().LookAt(hero->FootPos());
    curLocalEuler = GetNode().Rotation().Euler();
    activeFrom = Time.frame + 2;
  }
  void AttackEnd() override { activeFrom = Never; }

 private:
  static constexpr int64_t Never = std::numeric_limits<int64_t>::max();
  int64_t activeFrom = Never;   // a frame
  Vec3 initial, curLocalEuler;  // degrees
};
REGISTER(Component, TowerControllerMovement);

// A line from the gun to what it would hit.
class WeaponAdapterAimLine : public IWeaponAdapter {
 public:
  Ref<Node> lineEndGo;
  float maxLineLength = 100;
  RECORD(WeaponAdapterAimLine, lineEndGo, maxLineLength)

  void Update() override {
    auto* line = GetNode().Get<Line>();
    if (!line || !line->IsEnabled()) return;
    QueryHit seen = Physics::World().Raycast(GetNode().WorldPosition(), GetNode().Forward(), maxLineLength,
                                             {.withTriggers = false});
    const Vec3 end{0, 0, seen ? seen.distance : maxLineLength};
    line->points = {{}, end};
    if (lineEndGo) lineEndGo->SetPosition(end);
  }
  void AttackStart() override { Show(true); }
  void AttackEnd() override { Show(false); }

 private:
  void Show(bool isShown) {
    if (auto* line = GetNode().Get<Line>()) line->SetEnabled(isShown);
    if (lineEndGo) lineEndGo->SetActive(isShown);
  }
};
REGISTER(Component, WeaponAdapterAimLine);

// Forwards the text of "FireEvent" in a weapon's clips to the owner's figure, which plays the state of that name.
class WeaponEventSender : public Component {
 public:
  void Created() override {
    if (!GetNode().GetInParents<BattleEntityWeaponBase>())
      Log::Error("WeaponEventSender 当前层或者父级没有BattleEntityWeaponBase");
  }
  void AnimationEvent(std::string_view name, std::string_view text) override {
    const auto* weapon = GetNode().GetInParents<BattleEntityWeaponBase>();
    if (name == "FireEvent" && weapon && weapon->actor) WeaponEvent.Send(std::string(text), weapon->actor.Get());
  }
};
REGISTER(Component, WeaponEventSender);

class WeaponEventReceiver : public Component {
 public:
  void Created() override {
    WeaponEvent.Add(this, [this](const std::string& name, EntityTargetable* actor) {
      if (GetNode().GetInParents<EntityTargetable>() == actor) Animator::PlayOn(&GetNode(), name);
    });
  }
};
REGISTER(Component, WeaponEventReceiver);
}  // namespace
