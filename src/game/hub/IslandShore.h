#pragma once
// Makes the Island beside it solid: ground to stand on as far as its outline, and a wall along it that keeps the hero
// on land. The wall is left out where a way goes on: where a trigger on the ground layer crosses the outline, as those
// of bridges do.
#include "engine/Component.h"

class IslandShore : public Component {
 public:
  Ref<Node> wall;  // parent of the wall's pieces; switched off, the way into the water is free
  RECORD(IslandShore, wall)

  void Started() override;
};
