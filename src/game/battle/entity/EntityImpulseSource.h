#pragma once
// Shakes the camera when the hero defeats an enemy, unless the player has turned that off. One serves all actors of a
// battle.
#include "framework/EntityLogic.h"

class EntityImpulseSource : public EntityLogic {
 public:
  static inline Ref<EntityImpulseSource> Current;  // none outside of battles
  void GenerateImpulse(Vec3 direction) const;      // the longer, the stronger

  void OnShow(Recyclable*) override { Current = this; }
};
