#include "game/battle/entity/SlowMotion.h"

#include <algorithm>
#include <vector>

#include "base/Time.h"

REGISTER(Component, TimeSlowAction);

static std::vector<float> factors;  // of all that run
static float normalSpeed = 1;       // what the speed was before the first of them

static void Apply() {
  Time.speed = normalSpeed;
  for (float factor : factors) Time.speed *= factor;
}

SlowMotion::SlowMotion(float factor) : factor(factor) {
  if (factors.empty()) normalSpeed = Time.speed;
  factors.push_back(factor);
  Apply();
}

SlowMotion::~SlowMotion() {
  factors.erase(std::ranges::find(factors, factor));
  Apply();
}

static Task<> SlowDown(float factor, float seconds) {
  SlowMotion slow(factor);
  co_await DelayReal(seconds);
}

void TimeSlowAction::TimeSlow() { SlowDown(timeScaleTo, timeScaleDuration); }
void TimeSlowAction::AnimationEvent(std::string_view name, std::string_view /*text*/) {
  if (name == "TimeSlow") TimeSlow();
}
