#include "game/hub/ConnectionCamera.h"

#include "engine/World.h"

ConnectionCamera::ConnectionCamera(Node& what) {
  constexpr int AboveAll = 999;
  if (const Node* node = World::Find("ConnectionCamera")) camera = node->Get<VirtualCamera>();
  if (!camera) return;
  camera->follow = &what;
  camera->priority = AboveAll;
  camera->Cut();  // starts there instead of moving from its last place
}

ConnectionCamera::~ConnectionCamera() {
  if (camera) camera->priority = 0;
}
