#pragma once
// The body and sight of an actor: a capsule that others see and hit. Looks around three times a second.
#include "game/battle/entity/EntityTargetable.h"

class TargetableTrigger : public SightSensor {
 public:
  void Enabled() override;
  void UpdateSight(float elapsed, float realElapsed) override;

 private:
  static constexpr float updateInterval = 0.3f;  // seconds
  void CalculateVisibleTargets();
  bool Sees(const EntityTargetable& other) const;
  float tempTime = 0;  // since the last look
};
