#pragma once
// The few round solids from which every figure is put together.
#include <array>
#include <string>
#include <vector>

#include "base/Math.h"

struct Solid {
  std::string kind;  // ball, bead, dome, drop, flame, box, slab, cyl, cone, pill, gem, fin, star, ring
  Vec3 position;     // centre; drop, flame and dome sit on it
  Vec3 size;         // full width, height, depth; a ring's is diameter and thickness
  std::string color;
  Vec3 turn;              // degrees
  float taper = -1;       // width of the top as part of the foot's; -1: the solid's own
  float glow = 0;         // 0 to 1
  int sides = 0;          // 0: the solid's own number
  bool isPair = false;    // a second one, mirrored in x
  int copies = 1;         // around the pivot
  bool isHollow = false;  // only its far side shows: what is inside is seen from everywhere
  bool isPlain = false;   // no ink line
};

constexpr int SmoothSides = 14;  // from here on, a round solid is smooth from foot to top, too, and glazed

struct Corner {
  Vec3 position, normal;
};
using Triangle = std::array<Corner, 3>;

// Around the solid's own centre, counter-clockwise seen from outside. None for an unknown kind.
std::vector<Triangle> Triangles(const Solid& solid);
bool IsSolid(const std::string& kind);
// With as many sides as its size needs to look round. Those with few sides are meant to have edges.
Solid Smoothed(Solid solid);
