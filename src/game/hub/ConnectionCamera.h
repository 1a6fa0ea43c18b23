#pragma once
// Shows the player what has changed on the island: as long as this object lives, the camera of that name in the scene
// looks at the node in place of the hero.
#include "engine/visual/VirtualCamera.h"

class ConnectionCamera {
 public:
  explicit ConnectionCamera(Node& what);
  ~ConnectionCamera();
  ConnectionCamera(const ConnectionCamera&) = delete;

 private:
  Ref<VirtualCamera> camera;
};
