// A belt that pushes the hero and enemies standing on it, a while on, a while off.
#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "game/battle/entity/EntityTargetable.h"

namespace {
class SlowTrapWeapon : public Component {
 public:
  float velocity = 2;                // metres a second, along the trap's z axis
  float duration = 5, cooldown = 1;  // seconds on, and off
  bool isForeverActive = false;
  Ref<Animator> belt;  // moves while its parameter On is true; its clip runs one metre a second
  RECORD(SlowTrapWeapon, velocity, duration, cooldown, isForeverActive, belt)

  void Enabled() override { DisableTrap(); }
  void Disabled() override { DisableTrap(); }
  void Update() override {
    left -= static_cast<float>(Time.delta);
    if (left > 0 && !(isForeverActive && !isOn)) return;
    isOn ? DisableTrap() : ActiveTrap();
  }
  void TriggerStayed(Collider& body) override {
    EntityTargetable* actor = isOn ? EntityTargetable::Of(body.Id()) : nullptr;
    const bool isPushed = actor && (actor->campType == CampType::Attacker || actor == BattleHero());
    if (isPushed) actor->MoveBy(push * Time.FixedStep);
  }
  void AnimationEvent(std::string_view name, std::string_view text) override {
    if (name == "SetSpeed") SetSpeed(ReadText<int>(std::string(text)));
  }

 private:
  void ActiveTrap() {
    isOn = true;
    left = duration;
    push = GetNode().Forward() * velocity;
    ShowBelt();
  }
  void DisableTrap() {
    isOn = false;
    left = cooldown;
    ShowBelt();
  }
  void SetSpeed(int speed) {
    velocity = static_cast<float>(speed);
    push = GetNode().Forward() * velocity;
    if (isOn) ShowBelt();
  }
  void ShowBelt() const {
    if (!belt) return;
    belt->SetBool("On", isOn);
    belt->speed = velocity;
  }

  bool isOn = false;
  float left = 0;  // seconds until it switches over
  Vec3 push;       // metres a second
};
REGISTER(Component, SlowTrapWeapon);
}  // namespace
