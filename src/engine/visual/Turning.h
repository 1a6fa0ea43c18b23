#pragma once
// Nodes that turn all the time, and nodes that never do.
#include "engine/Component.h"

class AutoRotate : public Component {
 public:
  bool isLocalRotate = false;  // about its own axes, else about the world's
  float rotationSpeed = 30;    // degrees a second for a length of 1 of the axis
  Vec3 rotationAxis{0, 1, 0};
  RECORD(AutoRotate, isLocalRotate, rotationSpeed, rotationAxis)
  void Update() override;
};

// Keeps the world rotation that the node was created with, however its parents turn. Switched on later it keeps the
// node unturned.
class TransformLock : public Component {
 public:
  bool LockRotation = false;
  RECORD(TransformLock, LockRotation)
  void Created() override;
  void LateUpdate() override;

 private:
  Quat saved;
};
