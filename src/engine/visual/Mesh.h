#pragma once
// Triangles as the renderer wants them, and colours in linear light.
#include <cmath>
#include <vector>

#include "base/Math.h"

constexpr float Glazed = 2;

struct Vertex {
  Vec3 position, normal;
  Vec3 hull;        // outlines extend along it; of ground: how far the tide moves it
  Color color;      // linear light; alpha is the glow: 1 shines by itself. What mirrors the sun has Glazed less
  float group = 0;  // which group of a figure moves it
};

// Every three vertices are a triangle, counter-clockwise on the screen when it shows its front.
struct Mesh {
  std::vector<Vertex> vertices;
  size_t largeVertices = 0;  // the first ones: of large parts, enough for shadows and for outlines in crowds
};

// Converts sRGB to linear light, the only form in which light adds up correctly.
inline Color Linear(Color c) { return {std::pow(c.r, 2.2f), std::pow(c.g, 2.2f), std::pow(c.b, 2.2f), c.a}; }
