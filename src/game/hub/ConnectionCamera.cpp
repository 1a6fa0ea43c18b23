#include "game/hub/ConnectionCamera.h"

#include "engine/World.h"

ConnectionCamera::ConnectionCamera(Node& what) {
  constexpr int AboveAll = 999;
  if (const Node* node = World::Find("ConnectionCamera")) camera = node->Get<VirtualCamera>();
  if (!camera) return;
  camera->follow = &what;
  camera->priority = AboveAll;
  camera->Cut();  // it begins there, whatever it showed the last time
}

ConnectionCamera::~ConnectionCamera() {
  if (camera) camera->priority = 0;
}
