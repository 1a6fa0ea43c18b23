#pragma once
#include "base/Math.h"

// Leads the hero to a place or an enemy that may move, around what bars the way. Ask it every frame.
class Route {
 public:
  Vec3 Next(Vec3 from, Vec3 to);  // where to push the stick now

 private:
  static constexpr double Shortest = 0.5;  // seconds
  static constexpr float Aside = 90;
  Vec3 Around(Vec3 place, Vec3 way);

  Vec3 before;  // where the hero was at the last look
  double nextLook = 0, asideUntil = 0, patience = Shortest;
  float angle = Aside;  // degrees from the straight way
};
