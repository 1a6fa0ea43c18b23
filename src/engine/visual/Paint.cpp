#include "engine/visual/Paint.h"

#include <algorithm>

#include "base/Time.h"
#include "engine/Node.h"

REGISTER(Component, SpriteInWorld);
REGISTER(Component, Line);
REGISTER(Component, Trail);
REGISTER(Component, WorldBar);

void Trail::LateUpdate() {
  if (Time.delta == 0) return;  // points would not age: a long pause would pile them up
  for (Point& p : points) p.age += Time.delta;
  auto young = std::ranges::find_if(points, [&](const Point& p) { return p.age < time; });
  points.erase(points.begin(), young);
  if (isEmitting) points.push_back({GetNode().WorldPosition(), 0});
}
