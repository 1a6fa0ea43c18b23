#pragma once
// How one walker avoids others: it compares a few headings beside the wanted one and takes one that deviates little and
// stays free for a while. It knows no agents, only their offsets and velocities.
#include <span>

#include "engine/navigation/NavigationGround.h"

struct MovingObstacle {
  Vec3 offset;  // from the walker to it
  Vec3 velocity;
  float room = 0;  // distance of the two centres when they touch
};

// The velocity to walk with instead of wanted; never zero unless wanted is. Quality 0 tries no other heading; each
// level above, up to 4, tries two more.
Vec3 AvoidOthers(const NavigationGround& ground, Vec3 position, Vec3 wanted, Vec3 current, int quality,
                 std::span<const MovingObstacle> others);
