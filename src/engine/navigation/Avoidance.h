#pragma once
// How one walker passes others: it looks at a few headings beside the wanted one and takes that which deviates little
// and leaves it free for a while. It knows no agents, only what is near.
#include <span>

#include "engine/navigation/NavigationGround.h"

struct Passer {
  Vec3 offset;  // from the walker to it
  Vec3 velocity;
  float room = 0;  // between the two middles when they touch
};

// The velocity to walk with instead of wanted; never zero unless wanted is. Quality 0 looks at no other heading, each
// further one, up to 4, at two more.
Vec3 AvoidOthers(const NavigationGround& ground, Vec3 position, Vec3 wanted, Vec3 current, int quality,
                 std::span<const Passer> others);
