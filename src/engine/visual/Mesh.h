#pragma once
// Triangles as the renderer wants them, and colours in linear light.
#include <cmath>
#include <vector>

#include "base/Math.h"

struct Vertex {
  Vec3 position, normal;
  Vec3 hull;        // where the ink line grows to; of ground: how far the tide moves it
  Color color;      // linear light; alpha is the glow: 1 shines by itself
  float group = 0;  // which group of a figure moves it
};

// Every three vertices are a triangle, counter-clockwise on the screen when it shows its front.
struct Mesh {
  std::vector<Vertex> vertices;
  size_t largeVertices = 0;  // the first ones: of parts that matter from far away
};

// The light of a colour as people write it. Light adds up correctly only in this form.
inline Color Linear(Color c) { return {std::pow(c.r, 2.2f), std::pow(c.g, 2.2f), std::pow(c.b, 2.2f), c.a}; }
