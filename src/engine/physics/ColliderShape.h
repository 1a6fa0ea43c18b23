#pragma once
// Upright solids: a box turned about the vertical axis and rounded by a radius. A sphere is a point with a radius, a
// capsule an upright line with one. So the same geometry code serves all three.
#include "base/Math.h"

struct ColliderShape {
  Vec3 half;               // half the size of the box inside; the radius comes on top of it
  float radius = 0;        // only shapes without width have one: Overlaps relies on it
  float cos = 1, sin = 0;  // of the turn about the vertical axis

  static ColliderShape Sphere(float radius) { return {{}, radius}; }
  static ColliderShape Capsule(float radius, float height) {  // height from end to end
    return {{0, std::max(0.f, height / 2 - radius), 0}, radius};
  }
  static ColliderShape Box(Vec3 size, float degrees = 0);

  // The same shape made higher by this much at both ends.
  ColliderShape Heightened(float by) const { return {{half.x, half.y + by, half.z}, radius, cos, sin}; }
  // No part is farther from the vertical axis than this.
  float Reach() const { return std::sqrt(half.x * half.x + half.z * half.z) + radius; }
};

struct SurfacePoint {
  float distance = 0;  // to the surface; negative inside
  Vec3 normal;         // out of the shape
};
// All points are relative to the centre of the shape.
SurfacePoint NearestSurface(const ColliderShape& shape, Vec3 point);
bool Overlaps(const ColliderShape& a, const ColliderShape& b, Vec3 fromAToB);

// Moves a ball (or a point, without radius) from start along direction, whose length is one. `found` is false when it
// misses the shape or stops before it. A ball that overlaps the shape at the start has distance 0 and `fromStart`.
struct ShapeHit {
  bool found = false, fromStart = false;
  float distance = 0;
  Vec3 normal;
};
ShapeHit Sweep(const ColliderShape& shape, Vec3 start, Vec3 direction, float length, float radius);
