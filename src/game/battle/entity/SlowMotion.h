#pragma once
// Slows the game down while something happens. Several at once multiply, and the speed that the player chose is back
// when the last has ended, however it ends.
#include "base/Task.h"
#include "engine/Component.h"

// For a flow that waits: `SlowMotion half(0.5f); co_await DelayReal(1);`
class SlowMotion {
 public:
  explicit SlowMotion(float factor);
  ~SlowMotion();
  SlowMotion(const SlowMotion&) = delete;

 private:
  float factor;
};

// For clips: an event `TimeSlow` makes everybody hold their breath for a moment.
class TimeSlowAction : public Component {
 public:
  float timeScaleTo = 0.8f;
  float timeScaleDuration = 0.2f;  // seconds of real time
  RECORD(TimeSlowAction, timeScaleTo, timeScaleDuration)
  void TimeSlow();
  void AnimationEvent(std::string_view name, std::string_view text) override;
};
