#pragma once
#include "base/Math.h"

// Walks the hero by the stick, as players do: the thumb on it. Let go at the end, whatever ends the step of the script.
class Thumb {
 public:
  ~Thumb() { Release(); }
  void Push(Vec3 way);  // at full speed
  void Release();

 private:
  bool isDown = false;
};
