#pragma once
// A tap on a place leads the hero there, on the island as in battles, until it arrives or the player steers.
#include "base/CallbackList.h"
#include "engine/Component.h"
#include "game/battle/stage/Route.h"

class JoystickControl;

// The ground of a place, with a trigger that notices the hero: in front of a stage, around a build slot.
class HeroPlace : public Component {
 public:
  CallbackList<> OnEnter{"OnEnter"}, OnExit{"OnExit"};

  virtual bool IsReached() const = 0;
  virtual bool TakesTaps() const { return true; }
  virtual float LandmarkHeight() const { return 0; }  // metres; it stands on the parent node. 0 without one
};

// On the hero.
class WalkToTap : public Component {
 public:
  void Update() override;
  void Disabled() override;
  bool Passes(const HeroPlace& place) const { return goal && goal != &place; }  // on the way to another one

 private:
  void Begin(Vec2 screen);
  void Lead();
  void Stop();

  Ref<JoystickControl> joystick;
  Subscription taps;
  Ref<HeroPlace> goal;  // null unless the hero walks to one
  Route route;
  Vec3 way;                 // along it, at the last look
  double nextLook = 0;      // in Time.game
  float leastWayLeft = 0;   // metres that were left when the hero last came nearer
  double nearedGoalAt = 0;  // in Time.game
};
