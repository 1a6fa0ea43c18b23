#pragma once
// The view glides to a boss that has just arrived and back. Meanwhile the battle stands still, so that nothing happens
// out of the player's sight, and a stick that is held leads the hero on at once. Lies on a virtual camera of the stage.
#include "engine/Component.h"

class EntityTargetable;

class BossEntrance : public Component {
 public:
  static void Show(EntityTargetable& boss);

 private:
  Task<> GlideTo(Ref<EntityTargetable> boss);
};
