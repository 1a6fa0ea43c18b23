#include "engine/visual/Solids.h"

#include <map>
#include <string_view>

#include "base/Contains.h"

namespace {
using Profile = std::vector<Vec2>;  // radius and height, from the foot to the top

Vec3 RimPoint(float angle, float radius, float height) {
  return {std::sin(angle) * radius, height, std::cos(angle) * radius};
}
Vec2 Outwards(Vec2 a, Vec2 b) {
  Vec2 n{b.y - a.y, a.x - b.x};
  float length = n.Length();
  return length > 1e-6f ? n / length : Vec2{1, 0};
}
float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

Vec2 SmoothNormal(const Profile& profile, size_t i) {
  size_t last = profile.size() - 1;
  if (i == 0 && profile[0].x < 1e-4f) return {0, -1};
  if (i == last && profile[last].x < 1e-4f) return {0, 1};
  return Outwards(profile[i ? i - 1 : 0], profile[std::min(i + 1, last)]);
}

// Turns the profile around the y axis. Corners have the smooth normal of their edge, unless it leans more than about
// 55 degrees from the face: then they have the face's own.
std::vector<Triangle> Lathe(const Profile& profile, int sides, bool isFaceted = false, float firstAngle = 0.5f) {
  std::vector<Triangle> all;
  auto corner = [&](int side, size_t i, Vec2 normal) {
    float angle = (static_cast<float>(side) + firstAngle) * 2 * Pi / static_cast<float>(sides);
    return Corner{RimPoint(angle, profile[i].x, profile[i].y), RimPoint(angle, normal.x, normal.y).Normalized()};
  };
  for (int side = 0; side < sides; side++)
    for (size_t i = 0; i + 1 < profile.size(); i++) {
      Vec2 face = Outwards(profile[i], profile[i + 1]);
      Vec2 low = SmoothNormal(profile, i), high = SmoothNormal(profile, i + 1);
      if (isFaceted || Dot(low, face) < 0.55f) low = face;
      if (isFaceted || Dot(high, face) < 0.55f) high = face;
      Corner a = corner(side, i, low), b = corner(side + 1, i, low);
      Corner c = corner(side + 1, i + 1, high), d = corner(side, i + 1, high);
      if (profile[i].x > 1e-4f) all.push_back({a, b, c});
      if (profile[i + 1].x > 1e-4f) all.push_back({a, c, d});
    }
  return all;
}

std::vector<Triangle> Scaled(std::vector<Triangle> triangles, Vec3 size) {
  for (Triangle& triangle : triangles)
    for (Corner& c : triangle) {
      c.position = c.position * size;
      c.normal = Vec3{c.normal.x / std::max(size.x, 1e-4f), c.normal.y / std::max(size.y, 1e-4f),
                      c.normal.z / std::max(size.z, 1e-4f)}
                     .Normalized();
    }
  return triangles;
}

std::vector<Triangle> Ball(const Solid& s, int sides, int rings) {
  if (sides >= SmoothSides) rings = sides / 2;
  Profile half;
  for (int i = 0; i <= rings; i++) {
    float angle = static_cast<float>(i) * Pi / static_cast<float>(rings);
    half.push_back({i == 0 || i == rings ? 0 : std::sin(angle) / 2, -std::cos(angle) / 2});
  }
  auto triangles = Lathe(half, sides);
  for (Triangle& triangle : triangles)
    for (Corner& c : triangle) c.normal = c.position.Normalized();
  return Scaled(std::move(triangles), s.size);
}

std::vector<Triangle> Dome(const Solid& s, int sides) {
  const bool isFlat = s.size.y < s.size.x / 4;  // as faces are
  const int rings = sides >= SmoothSides && !isFlat ? 6 : 3;
  Profile half{{0, 0}, {0.5f, 0}};
  for (int i = 1; i <= rings; i++) {
    float angle = static_cast<float>(i) * Pi / 2 / static_cast<float>(rings);
    half.push_back({i == rings ? 0 : std::cos(angle) / 2, std::sin(angle)});
  }
  return Scaled(Lathe(half, sides), s.size);
}

// A curve through all points of a profile that ends on the axis, with two more between each pair.
Profile Rounded(const Profile& profile) {
  Profile curve;
  for (size_t i = 0; i + 1 < profile.size(); i++) {
    Vec2 a = profile[i ? i - 1 : 0], b = profile[i], c = profile[i + 1];
    Vec2 d = i + 2 < profile.size() ? profile[i + 2] : Vec2{-b.x, b.y};
    for (float t : {0.f, 1 / 3.f, 2 / 3.f})
      curve.push_back(
          b + ((c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) / 2);
  }
  curve.push_back(profile.back());
  return curve;
}

std::vector<Triangle> Drop(const Solid& s, int sides) {
  Profile side{{.40f, 0}, {.49f, .10f}, {.5f, .26f}, {.455f, .5f}, {.36f, .72f}, {.2f, .9f}, {0, .97f}};
  return Scaled(Lathe(sides >= SmoothSides ? Rounded(side) : side, sides), s.size);
}

std::vector<Triangle> Flame(const Solid& s, int sides) {
  return Scaled(Lathe(Rounded({{0, 0}, {.34f, .06f}, {.5f, .27f}, {.39f, .53f}, {.17f, .78f}, {0, 1}}), sides), s.size);
}

std::vector<Triangle> Cylinder(const Solid& s, int sides, float top) {
  Profile side{{0, -.5f}, {.5f, -.5f}, {top / 2, .5f}};
  if (top > 0) side.push_back({0, .5f});
  return Scaled(Lathe(side, sides), s.size);
}

std::vector<Triangle> Pill(const Solid& s, int sides) {
  float r = std::min(s.size.x, s.size.z) / 2, h = s.size.y / 2 - r;
  const int steps = sides >= SmoothSides ? 4 : 2;  // of each round end
  Profile side;
  for (int i = -steps; i <= steps; i++) {
    const float angle = static_cast<float>(i) * Pi / 2 / static_cast<float>(steps);
    const Vec2 end{std::abs(i) == steps ? 0 : std::cos(angle) * r, std::sin(angle) * r};
    if (i <= 0) side.push_back({end.x, end.y - h});
    if (i >= 0) side.push_back({end.x, end.y + h});
  }
  return Lathe(side, sides);
}

std::vector<Triangle> RingSolid(const Solid& s, int sides) {
  const int around = sides > SmoothSides ? 8 : 4;
  float thickness = s.size.y / 2, radius = s.size.x / 2 - thickness;
  auto corner = [&](int i, int j) {
    float u = (static_cast<float>(i) + .5f) * 2 * Pi / static_cast<float>(sides);
    float v = (static_cast<float>(j) + .5f) * 2 * Pi / static_cast<float>(around);
    Vec3 normal = RimPoint(u, std::cos(v), std::sin(v));
    return Corner{RimPoint(u, radius, 0) + normal * thickness, normal};
  };
  std::vector<Triangle> all;
  for (int i = 0; i < sides; i++)
    for (int j = 0; j < around; j++) {
      all.push_back({corner(i, j), corner(i + 1, j), corner(i + 1, j + 1)});
      all.push_back({corner(i, j), corner(i + 1, j + 1), corner(i, j + 1)});
    }
  return all;
}

// A stuffed pillow that faces z: four drawn-out corners, and cloth that bulges between them.
std::vector<Triangle> Cushion(const Solid& s, int sides) {
  const Vec2 rings[] = {{0, -.5f}, {.62f, -.36f}, {1, 0}, {.62f, .36f}, {0, .5f}};  // share of the outline, depth
  auto corner = [&](int i, Vec2 ring) {
    const float angle = static_cast<float>(i) * 2 * Pi / static_cast<float>(sides);
    const float cornered = (1 - std::cos(4 * angle)) / 2;  // 1 towards the corners, 0 in the middle of a side
    const float radius = ring.x * Lerp(.43f, Lerp(.52f, .68f, ring.x), cornered * cornered);
    const Vec3 at{std::sin(angle) * radius, std::cos(angle) * radius, ring.y};
    return Corner{at, Vec3{at.x, at.y, at.z * .8f}.Normalized()};
  };
  std::vector<Triangle> all;
  for (int i = 0; i < sides; i++)
    for (int j = 0; j < 4; j++) {
      const Corner a = corner(i, rings[j]), b = corner(i + 1, rings[j]);
      const Corner c = corner(i + 1, rings[j + 1]), d = corner(i, rings[j + 1]);
      if (j > 0) all.push_back({a, c, b});
      if (j < 3) all.push_back({a, d, c});
    }
  return Scaled(std::move(all), s.size);
}

Triangle Flat(Vec3 a, Vec3 b, Vec3 c, Vec3 normal) { return {Corner{a, normal}, Corner{b, normal}, Corner{c, normal}}; }

std::vector<Triangle> Fin(const Solid& s) {
  const Vec3 outline[] = {{-.5f, 0, .5f}, {.5f, 0, 0}, {-.5f, 0, -.5f}}, middle{-.2f, 0, 0};
  std::vector<Triangle> all;
  for (float side : {-1.f, 1.f})
    for (int i = 0; i < 3; i++) {
      Vec3 a = outline[i], b = outline[(i + 1) % 3];
      Vec3 normal = (Vec3{0, side, 0} + ((a + b) / 2 - middle) * .2f).Normalized();
      if (side < 0) std::swap(a, b);
      all.push_back(Flat(a * s.size, b * s.size, (middle + Vec3{0, side / 2, 0}) * s.size, normal));
    }
  return all;
}

std::vector<Triangle> Star(const Solid& s) {
  auto point = [&](int i) {
    float radius = i % 2 ? .23f : .5f, angle = static_cast<float>(i) * Pi / 5;
    return Vec3{std::sin(angle) * radius, std::cos(angle) * radius, 0} * s.size;
  };
  std::vector<Triangle> all;
  for (float side : {-1.f, 1.f})
    for (int i = 0; i < 10; i++) {
      Vec3 a = point(i), b = point(i + 1), c{0, 0, side * s.size.z / 2};
      if (side > 0) std::swap(a, b);
      all.push_back(Flat(a, b, c, Cross(b - a, c - a).Normalized()));
    }
  return all;
}

// A box whose eight corners are cut: each face, edge and corner is named by the signs of the corners it touches.
class Box {
 public:
  Box(const Solid& s, float bevel) : size(s.size), bevel(bevel), taper(s.taper >= 0 ? s.taper : 1) {
    for (int axis = 0; axis < 3; axis++)
      for (float sign : {-1.f, 1.f}) AddFace(axis, sign);
    if (bevel <= 0) return;
    for (int axis = 0; axis < 3; axis++)
      for (float u : {-1.f, 1.f})
        for (float v : {-1.f, 1.f}) AddEdge(axis, u, v);
    for (int i = 0; i < 8; i++) {
      Vec3 signs{i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f};
      Add(On(signs, 0), On(signs, 1), On(signs, 2));
    }
  }
  std::vector<Triangle> triangles;

 private:
  static float& At(Vec3& v, int axis) { return axis == 0 ? v.x : axis == 1 ? v.y : v.z; }
  static Vec3 Signs(int axis, float own, float u, float v) {
    Vec3 signs;
    At(signs, axis) = own;
    At(signs, (axis + 1) % 3) = u;
    At(signs, (axis + 2) % 3) = v;
    return signs;
  }
  // The end of the corner's bevel that lies on the face of this axis.
  Corner On(Vec3 signs, int axis) const {
    Vec3 half = size / 2, p = signs * (half - Vec3{bevel, bevel, bevel}), n = signs * (bevel > 0 ? .12f : 0);
    At(p, axis) = At(signs, axis) * At(half, axis);
    At(n, axis) += At(signs, axis);
    float width = Lerp(1.f, taper, p.y / size.y + .5f);
    return {{p.x * width, p.y, p.z * width}, n.Normalized()};
  }
  void Add(Corner a, Corner b, Corner c) {
    Vec3 face = Cross(b.position - a.position, c.position - a.position);
    if (Dot(face, a.normal + b.normal + c.normal) < 0) std::swap(b, c);
    triangles.push_back({a, b, c});
  }
  void AddQuad(Corner a, Corner b, Corner c, Corner d) {
    Add(a, b, c);
    Add(a, c, d);
  }
  void AddFace(int axis, float sign) {
    auto corner = [&](float u, float v) { return On(Signs(axis, sign, u, v), axis); };
    AddQuad(corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1));
  }
  void AddEdge(int axis, float u, float v) {
    Vec3 from = Signs(axis, -1, u, v), to = Signs(axis, 1, u, v);
    int first = (axis + 1) % 3, second = (axis + 2) % 3;
    AddQuad(On(from, first), On(to, first), On(to, second), On(from, second));
  }
  Vec3 size;
  float bevel, taper;
};

using Maker = std::vector<Triangle> (*)(const Solid&);
int Sides(const Solid& s, int natural) { return s.sides ? s.sides : natural; }
float Top(const Solid& s, float natural) { return s.taper >= 0 ? s.taper : natural; }

const std::map<std::string, Maker> makers = {
    {"ball", [](const Solid& s) { return Ball(s, Sides(s, 10), s.sides && s.sides < 9 ? 5 : 6); }},
    {"bead", [](const Solid& s) { return Ball(s, Sides(s, 6), s.sides ? 4 : 3); }},
    {"dome", [](const Solid& s) { return Dome(s, Sides(s, 10)); }},
    {"drop", [](const Solid& s) { return Drop(s, Sides(s, 10)); }},
    {"flame", [](const Solid& s) { return Flame(s, Sides(s, 10)); }},
    {"cyl", [](const Solid& s) { return Cylinder(s, Sides(s, 10), Top(s, 1)); }},
    {"cone", [](const Solid& s) { return Cylinder(s, Sides(s, 8), Top(s, 0)); }},
    {"pill", [](const Solid& s) { return Pill(s, Sides(s, 8)); }},
    {"gem",
     [](const Solid& s) {
       const int sides = Sides(s, 4);
       return Scaled(Lathe({{0, -.5f}, {.5f, 0}, {0, .5f}}, sides, sides < SmoothSides, 0), s.size);
     }},
    {"ring", [](const Solid& s) { return RingSolid(s, Sides(s, 14)); }},
    {"cushion", [](const Solid& s) { return Cushion(s, Sides(s, 16)); }},
    {"fin", Fin},
    {"star", Star},
    {"box", [](const Solid& s) { return Box(s, .16f * std::min({s.size.x, s.size.y, s.size.z})).triangles; }},
    {"slab", [](const Solid& s) { return Box(s, 0).triangles; }},
};
}  // namespace

bool IsSolid(const std::string& kind) { return makers.contains(kind); }

Solid Smoothed(Solid solid) {
  const auto isOneOf = [&](std::initializer_list<std::string_view> kinds) { return Contains(kinds, solid.kind); };
  const bool isFlat = isOneOf({"box", "slab", "fin", "star", "cushion"});
  const bool isPrism = isOneOf({"cyl", "cone", "dome", "gem"}) && Sides(solid, solid.kind == "gem" ? 4 : 8) < 6;
  const float width = std::max({solid.size.x, solid.size.z, isOneOf({"ball", "bead"}) ? solid.size.y : 0});
  if (isFlat || isPrism || width < .12f) return solid;
  solid.sides = std::max({solid.sides, SmoothSides, std::min(12 + static_cast<int>(12 * width), 40)});
  return solid;
}

std::vector<Triangle> Triangles(const Solid& solid) {
  auto maker = makers.find(solid.kind);
  return maker == makers.end() ? std::vector<Triangle>{} : maker->second(solid);
}
