#include "engine/physics/ColliderShape.h"

namespace {
Vec3 ToLocal(const ColliderShape& s, Vec3 v) { return {s.cos * v.x - s.sin * v.z, v.y, s.sin * v.x + s.cos * v.z}; }
Vec3 ToWorld(const ColliderShape& s, Vec3 v) { return {s.cos * v.x + s.sin * v.z, v.y, s.cos * v.z - s.sin * v.x}; }

// From the nearest point of the box inside the shape; zero within that box.
Vec3 FromCore(const ColliderShape& s, Vec3 local) {
  return {local.x - std::clamp(local.x, -s.half.x, s.half.x), local.y - std::clamp(local.y, -s.half.y, s.half.y),
          local.z - std::clamp(local.z, -s.half.z, s.half.z)};
}

// Out through the nearest side of the box.
SurfacePoint NearestSide(const ColliderShape& s, Vec3 local) {
  float x = s.half.x - std::fabs(local.x), y = s.half.y - std::fabs(local.y), z = s.half.z - std::fabs(local.z);
  if (y < x && y < z) return {-y - s.radius, {0, std::copysign(1.f, local.y), 0}};
  if (x <= z) return {-x - s.radius, ToWorld(s, {std::copysign(1.f, local.x), 0, 0})};
  return {-z - s.radius, ToWorld(s, {0, 0, std::copysign(1.f, local.z)})};
}

// Whether the sides of a, as seen from above, leave a gap to b.
bool SidesSeparate(const ColliderShape& a, const ColliderShape& b, Vec3 fromAToB) {
  Vec3 d = ToLocal(a, fromAToB);
  float cos = std::fabs(a.cos * b.cos + a.sin * b.sin), sin = std::fabs(a.sin * b.cos - a.cos * b.sin);
  return std::fabs(d.x) > a.half.x + cos * b.half.x + sin * b.half.z ||
         std::fabs(d.z) > a.half.z + sin * b.half.x + cos * b.half.z;
}

bool BoxesOverlap(const ColliderShape& a, const ColliderShape& b, Vec3 fromAToB) {
  return std::fabs(fromAToB.y) <= a.half.y + b.half.y && !SidesSeparate(a, b, fromAToB) &&
         !SidesSeparate(b, a, -fromAToB);
}
}  // namespace

ColliderShape ColliderShape::Box(Vec3 size, float degrees) {
  return {size / 2, 0, std::cos(degrees * DegreesToRadians), std::sin(degrees * DegreesToRadians)};
}

SurfacePoint NearestSurface(const ColliderShape& shape, Vec3 point) {
  Vec3 local = ToLocal(shape, point), out = FromCore(shape, local);
  float length = out.Length();
  if (length < 1e-6f) return NearestSide(shape, local);
  return {length - shape.radius, ToWorld(shape, out / length)};
}

bool Overlaps(const ColliderShape& a, const ColliderShape& b, Vec3 fromAToB) {
  if (b.half.x > 0 || b.half.z > 0) {
    if (a.half.x > 0 || a.half.z > 0) return BoxesOverlap(a, b, fromAToB);
    return Overlaps(b, a, -fromAToB);
  }
  float reach = a.radius + b.radius;
  Vec3 local = ToLocal(a, fromAToB);
  return FromCore(a.Heightened(b.half.y), local).SquaredLength() <= reach * reach;
}

// The distance to a convex solid is a convex function along a line. So each Newton step towards zero stops short of the
// surface or on it, and a few of them are exact.
ShapeHit Sweep(const ColliderShape& shape, Vec3 start, Vec3 direction, float length, float radius) {
  constexpr float Touching = 1e-4f;
  constexpr int MostSteps = 32;  // only a ball that grazes the shape needs more than five
  Vec3 from = ToLocal(shape, start), along = ToLocal(shape, direction), normal = -along;
  float distance = 0;
  for (int i = 0; i < MostSteps; i++) {
    Vec3 out = FromCore(shape, from + along * distance);
    float away = out.Length(), gap = away - shape.radius - radius;
    if (away > Touching && i) normal = out / away;
    if (gap <= Touching) return {true, i == 0, distance, ToWorld(shape, normal)};
    float slope = Dot(out, along) / away;
    if (slope >= 0) return {};
    distance -= gap / slope;
    if (!(distance <= length)) return {};
    normal = out / away;
  }
  return {};
}
