#include "engine/visual/Ground.h"

#include <algorithm>
#include <cmath>

#include "base/Random.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/visual/Daylight.h"
#include "engine/visual/Figures.h"
#include "engine/visual/GroundMesh.h"

REGISTER(Component, Soil);
REGISTER(Component, Island);
REGISTER(Component, Sea);
REGISTER(Component, Meadow);
REGISTER(Component, Patch);
REGISTER(Component, Quilt);
REGISTER(Component, Road);
REGISTER(Component, GroundMap);

namespace {
Color Paint(const Soil* soil, std::string_view name) {
  if (soil)
    for (const auto* colors : {&soil->colors, &soil->Colors()})
      if (auto own = colors->find(name); own != colors->end()) return Linear(own->second).WithAlpha(0);
  return Linear(Figures::Paint(name)).WithAlpha(0);
}

// The Soil on the light's node.
const Soil* SceneSoil() {
  for (const Component* soil : World::Running<Soil>())
    if (soil->GetNode().Get<Daylight>()) return static_cast<const Soil*>(soil);
  return nullptr;
}

// A flat rectangle with round corners, `grown` metres larger on all sides.
void AddRounded(Mesh& mesh, Vec3 from, Vec3 to, float grown, float height, Color color) {
  constexpr int Steps = 3;  // of each corner
  const Vec3 middle = Vec3{(from.x + to.x) / 2, height, (from.z + to.z) / 2};
  auto rim = [&](int i) {
    const int corner = i / (Steps + 1) % 4;
    const float angle = Pi / 2 * (static_cast<float>(corner) + static_cast<float>(i % (Steps + 1)) / Steps);
    return Vec3{(corner == 0 || corner == 3 ? to.x : from.x) + std::cos(angle) * grown, height,
                (corner < 2 ? to.z : from.z) + std::sin(angle) * grown};
  };
  for (int i = 0; i < 4 * (Steps + 1); i++) AddTriangle(mesh, middle, rim(i), rim(i + 1), color, {0, 1, 0});
}
}  // namespace

void AddTriangle(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Color color, Vec3 normal) {
  for (Vec3 p : {a, b, c}) mesh.vertices.push_back({p, normal, {}, color});
}
void AddFlat(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color ofA, Color ofB, Color ofC, Color ofD) {
  const Vec3 up{0, 1, 0};
  const Vertex p{a, up, {}, ofA}, q{b, up, {}, ofB}, r{c, up, {}, ofC}, s{d, up, {}, ofD};
  mesh.vertices.insert(mesh.vertices.end(), {p, r, q, q, r, s});
}
void AddFlat(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color) {
  AddFlat(mesh, a, b, c, d, color, color, color, color);
}

Color SceneColor(std::string_view name) { return Paint(SceneSoil(), name); }

Color Paint(const Ground& ground, std::string_view name) {
  const Soil* own = ground.GetNode().GetInParents<Soil>();
  return Paint(own ? own : SceneSoil(), name);
}

const std::map<std::string, Color, std::less<>>& Soil::Colors() const {
  const Node* light = like.empty() ? nullptr : Content::Find(like);
  const Soil* soil = light ? light->Get<Soil>() : nullptr;
  return soil ? soil->colors : colors;
}

void Ground::Each(const std::function<void(const Ground&)>& visit) {
  for (auto* list :
       {&World::Running<Island>(), &World::Running<Sea>(), &World::Running<Meadow>(), &World::Running<Patch>(),
        &World::Running<Quilt>(), &World::Running<Road>(), &World::Running<GroundMap>()})
    for (Component* c : *list) visit(static_cast<const Ground&>(*c));
}

void Meadow::Build(Mesh& mesh) const {
  Vec3 m = GetNode().WorldPosition();
  float r = radius;
  AddFlat(mesh, m + Vec3{-r, 0, r}, m + Vec3{r, 0, r}, m + Vec3{-r, 0, -r}, m + Vec3{r, 0, -r}, Paint(*this, color));
}

void Quilt::Build(Mesh& mesh) const {
  constexpr float Height = .018f, Stitch = .5f, Thickness = .09f;  // above blobs, below roads
  auto add = [&](Vec2 from, Vec2 to, float height, Color color) {
    auto at = [&](float x, float z) { return GetNode().ToWorld({x, height, z}); };
    AddFlat(mesh, at(from.x, to.y), at(to.x, to.y), at(from.x, from.y), at(to.x, from.y), Linear(color).WithAlpha(0));
  };
  RandomGenerator random(static_cast<uint64_t>(seed));
  for (int i = 0; i < columns * rows; i++) {
    const Color& color = colors[static_cast<size_t>(random.Range(0, static_cast<int>(colors.size())))];
    if (random.Range(0.f, 1.f) < .25f) continue;
    const Vec2 corner = Vec2{static_cast<float>(i % columns), static_cast<float>(i / columns)} * patch -
                        Vec2{static_cast<float>(columns), static_cast<float>(rows)} * (patch / 2);
    add(corner, corner + Vec2{patch, patch}, Height, color);
    for (float along = .15f; along < patch - Stitch; along += Stitch * 1.7f)
      for (float side : {0.f, patch}) {
        const Vec2 across = corner + Vec2{along, side - Thickness / 2}, up = corner + Vec2{side - Thickness / 2, along};
        add(across, across + Vec2{Stitch, Thickness}, Height + .006f, thread);
        add(up, up + Vec2{Thickness, Stitch}, Height + .006f, thread);
      }
  }
}

// The ground is known in square cells. Each piece of it reaches a little further with round corners, which together
// make a smooth shore. Triangles come in pairs that fill a rectangle, so the bounding box of the first one will do.
void GroundMap::Build(Mesh& mesh) const {
  constexpr float Below = .05f, RoadHeight = .1f;
  const Color valley = Paint(*this, low), hill = Paint(*this, high), line = Paint(*this, edge);
  for (size_t i = 0; i + 2 < triangles.indices.size(); i += 6) {
    Vec3 from = triangles.vertices[static_cast<size_t>(triangles.indices[i])], to = from;
    for (size_t k = 1; k < 3; k++) {
      const Vec3 p = triangles.vertices[static_cast<size_t>(triangles.indices[i + k])];
      from = {std::min(from.x, p.x), from.y, std::min(from.z, p.z)};
      to = {std::max(to.x, p.x), from.y, std::max(to.z, p.z)};
    }
    const float part = highest > lowest ? Clamp01((from.y - lowest) / (highest - lowest)) : 0;
    AddRounded(mesh, from, to, reach, from.y, Lerp(valley, hill, part));
    AddRounded(mesh, from, to, reach + edgeWidth, from.y - Below, line);
  }
  for (const Component* road : World::Running<Road>()) static_cast<const Road*>(road)->BuildSurface(mesh, RoadHeight);
}
