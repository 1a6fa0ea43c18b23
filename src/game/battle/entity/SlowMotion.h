#pragma once
// Slows the game down while an instance lives. Several at once multiply; when the last one is destroyed, the speed from
// before the first one is back.
#include "engine/Component.h"

// In a coroutine: `SlowMotion half(0.5f); co_await DelayReal(1);`
class SlowMotion {
 public:
  explicit SlowMotion(float factor);
  ~SlowMotion();
  SlowMotion(const SlowMotion&) = delete;

 private:
  float factor;
};

// For animation clips: the event `TimeSlow` slows the game down for a moment.
class TimeSlowAction : public Component {
 public:
  float timeScaleTo = 0.8f;
  float timeScaleDuration = 0.2f;  // seconds of real time
  RECORD(TimeSlowAction, timeScaleTo, timeScaleDuration)
  void TimeSlow();
  void AnimationEvent(std::string_view name, std::string_view text) override;
};
