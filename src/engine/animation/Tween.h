#pragma once
// A fire-and-forget animation of one property to a value in some seconds. It ends quietly with the object that it
// moves.
//
//   Tween::To({node, "scale"}, 1, 0.5f).SetEase(Ease::OutBack);
//   Tween::To({*image, "fill"}, 0.3f, 0.2f).SetClock(Tween::Real).OnDone([this] { ... });
//   co_await Tween::By({node, "turn"}, Vec3{0, 0, 1440}, 3).SetEase(Ease::OutQuart).Over();
//   Tween& way = Tween::Sequence(node);
//   way.Append(Tween::By({node, "at"}, Vec3{0, 1, 0}, 0.2f)).Join(Tween::To({node, "scale"}, 2, 0.2f));
//
// A Tween& is valid until the function that made it waits or returns; to keep it, hold a Ref<Tween>, which is null when
// it is over.
#include <climits>
#include <functional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/animation/Property.h"

ENUM(TweenClock, Game, Real, Fixed)                  // Fixed: game time in fixed steps, for what rules depend on
ENUM(TweenLoop, Restart, BackAndForth, Incremental)  // Incremental: each pass goes on from the end of the last

class Tween : public Referable {
 public:
  using Clock = TweenClock;
  using Loop = TweenLoop;
  using enum TweenClock;
  using enum TweenLoop;
  static constexpr int Endless = INT_MAX;

  // ---- Movements. A property starts from its value at the time when the tween begins.
  static Tween& To(const Property& property, const AnyValue& end, float seconds);  // turns go the shorter way
  static Tween& By(const Property& property, const AnyValue& way, float seconds);  // turns may go over 360
  // Swings around the current value, each swing smaller than the one before, and returns to it.
  static Tween& Shake(const Property& property, const AnyValue& strength, float seconds, int swings);
  // To the end in an arch of this height.
  static Tween& Jump(const Property& property, const AnyValue& end, const AnyValue& height, float seconds);
  static Tween& Along(const Property& property, std::vector<Vec3> points, float seconds);  // a smooth way through them
  static Tween& Count(Referable& owner, double from, double to, float seconds, std::function<void(double)> each);
  // Plays other tweens in order, and ends with its owner.
  static Tween& Sequence(Referable& owner);
  Tween& Append(Tween& next);  // after everything so far
  Tween& Join(Tween& other);   // together with the one added last
  Tween& Insert(float at, Tween& other);

  Tween& SetEase(Ease e) { return ease = e, *this; }               // OutQuad unless set
  Tween& SetEase(Curve c) { return curve = std::move(c), *this; }  // from 0 to 1; an empty one changes nothing
  Tween& SetDelay(float seconds) { return delay = seconds, *this; }
  Tween& SetLoops(int count, Loop kind = Restart) { return loops = count < 0 ? Endless : count, loop = kind, *this; }
  Tween& SetClock(Clock c) { return clock = c, *this; }
  Tween& OnBegin(std::function<void()> call) { return begun = std::move(call), *this; }  // after its delay
  Tween& OnStep(std::function<void()> call) { return stepped = std::move(call), *this; }
  Tween& OnDone(std::function<void()> call) { return done = std::move(call), *this; }  // not when it is killed

  // ---- While it runs
  void Kill(bool complete = false);  // stops it at once, or completes it with OnDone
  static void KillAllOf(const Referable& target, bool complete = false);

  struct WaitForEnd : TaskDetail::Wait {
    explicit WaitForEnd(Tween* tween) : tween(tween) {}
    bool IsOver() override { return !tween; }
    Ref<Tween> tween;
  };
  WaitForEnd Over() { return WaitForEnd(this); }  // also when it was killed

  static void Step(Clock clock, float seconds);  // called by the frame loop
  static void Reset();

 private:
  enum Way { Straight, Swing, Arch, Path, Number, Items };
  struct Item {
    double at;
    Tween* tween;
  };
  static Tween& Begin(Way way, float seconds);
  static Tween& Begin(Way way, const Property& property, const AnyValue& end, float seconds);
  double Total() const { return delay + double{length} * loops; }
  bool IsTargetGone() const { return !(way == Items || way == Number ? static_cast<bool>(owner) : property.IsAlive()); }
  bool Moves(const Referable& target) const;
  void Advance(float seconds);
  void Place(double at);
  void Apply(float part, int pass);
  AnyValue ValueAt(float part) const;
  void PlaceItems(double to, int toPass);
  void MoveItems(double to);
  void Finish();
  void Retire();

  Way way = Straight;
  Clock clock = Game;
  Ease ease = Ease::OutQuad;
  Curve curve;
  Loop loop = Restart;
  int loops = 1;
  float length = 0, delay = 0;
  double time = 0;
  bool isBegun = false, isRelative = false, isItem = false, isRetired = false;

  Property property;
  AnyValue from, to, height;
  int swings = 1;
  std::vector<Vec3> points;

  Ref<Referable> owner;
  double firstNumber = 0, lastNumber = 0;
  std::function<void(double)> each;

  std::vector<Item> items;
  double itemTime = 0, lastItemAt = 0;
  int itemPass = 0;

  std::function<void()> begun, stepped, done;
};
