// Islands, the sea around them, and patches on them: the ground that is round.
#include <algorithm>
#include <cmath>

#include "engine/visual/Ground.h"
#include "engine/visual/GroundMesh.h"

namespace {
// Distance of the outline from its middle: three waves that never look regular.
float Outline(float angle, float radius, float seed) {
  return radius * (1 + .07f * std::sin(3 * angle + seed) + .05f * std::sin(5 * angle + seed * 2.3f) +
                   .03f * std::sin(8 * angle + seed * 4));
}
// Angle 0 points to the camera, 90 degrees to the right.
Vec3 Around(float angle, float distance, float depth) {
  return {std::sin(angle) * distance, 0, -std::cos(angle) * distance * depth};
}

// Of the outline of an island or a blob: so many that no corner shows from the height of the camera.
int Sides(float radius, int least) { return std::clamp(static_cast<int>(radius * 10), least, 216); }

void AddBlob(Mesh& mesh, Vec3 middle, float radius, float seed, float depth, Color color) {
  const int sides = Sides(radius, 26);
  auto point = [&](int i) {
    float angle = StepAngle(i, sides);
    return middle + Around(angle, Outline(angle, radius, seed), depth);
  };
  for (int i = 0; i < sides; i++) AddTriangle(mesh, middle, point(i), point(i + 1), color, {0, 1, 0});
}

// From the middle of the meadow over the lip and down the cliff to the beach.
struct Ring {
  float offset, height;  // metres from the outline, and above the meadow
  const char* color;     // of the surface that ends here
  float drip = 0;        // metres that its edge hangs down in round lobes, like icing
  float light = 1;       // factor on the colour here: sand is darker under the cliff and where it is wet
};
constexpr Ring Rings[] = {{-.9f, 0, "grass"},
                          {-.28f, -.02f, "grassLight"},
                          {-.06f, -.1f, "grassLight"},
                          {.07f, -.22f, "grassLight"},
                          {.1f, -.33f, "grassDark", .26f},
                          {.04f, -.36f, "cliff", .26f, .7f},
                          {.16f, -.82f, "cliff", -.08f},
                          {.3f, -1.18f, "cliffDark", 0, .9f},
                          {.34f, -1.16f, "sand", 0, .66f},
                          {1.1f, -1.23f, "sand"},
                          {1.3f, -1.25f, "sand", 0, .8f},
                          {1.9f, -1.42f, "sand", 0, .8f}};

// A hill's cliff reaches below the surface it stands on.
constexpr size_t HillRings = 8;
constexpr float HillFoot = -3.4f;

// Adds the surfaces between the rings.
class LandPainter {
 public:
  LandPainter(Mesh& mesh, const Island& island)
      : mesh(mesh),
        island(island),
        steps(Sides(2 * island.radius, 72)),
        count(island.isHill ? HillRings : std::size(Rings)) {}

  void Paint() {
    for (int i = 0; i < steps; i++)
      AddTriangle(mesh, island.GetNode().WorldPosition(), At(i, 0), At(i + 1, 0), ColorOf(0, 0), {0, 1, 0});
    for (size_t k = 1; k < count; k++)
      for (int i = 0; i < steps; i++) {
        const Vertex a = Corner(i, k, k - 1), b = Corner(i + 1, k, k - 1), c = Corner(i, k, k), d = Corner(i + 1, k, k);
        mesh.vertices.insert(mesh.vertices.end(), {a, c, b, b, c, d});
      }
  }

 private:
  Vec3 At(int step, size_t ring) const {
    const auto& [offset, height, color, drip, light] = Rings[ring];
    const float angle = StepAngle(step, steps), lobes = std::round(island.radius * 4);
    const float lobe = std::abs(std::sin(angle * lobes / 2 + .8f * std::sin(3 * angle + island.seed)));
    const bool isFoot = island.isHill && ring == HillRings - 1;
    return island.Beside(angle, offset) + Vec3{0, isFoot ? HillFoot : height - drip * lobe, 0};
  }
  Color ColorOf(size_t surface, size_t ring) const {
    return (::Paint(island, Rings[surface].color) * Rings[ring].light).WithAlpha(0);
  }

  // A surface has the number of the ring at which it ends.
  Vec3 Facing(int step, size_t surface) const {
    if (surface == 0 || surface >= count) return {0, 1, 0};
    const Vec3 along = At(step + 1, surface) - At(step - 1, surface), down = At(step, surface) - At(step, surface - 1);
    return Cross(along, down).Normalized();
  }
  // Smooth around the island and over soft edges, hard where the land bends sharply.
  Vertex Corner(int step, size_t surface, size_t ring) const {
    constexpr float SoftEdge = .5f;
    const Vec3 own = Facing(step, surface), next = Facing(step, ring == surface ? surface + 1 : surface - 1);
    return {At(step, ring), Dot(own, next) > SoftEdge ? (own + next).Normalized() : own, {}, ColorOf(surface, ring)};
  }

  Mesh& mesh;
  const Island& island;
  const int steps;     // around the island
  const size_t count;  // of rings
};

void AddMeadowSpots(Mesh& mesh, const Island& island, Vec3 middle) {
  auto spot = [&](float x, float z, float size, float seed, float height, const char* color) {
    Vec3 at = middle + Vec3{x, 0, z} * island.radius + Vec3{0, height, 0};
    AddBlob(mesh, at, island.radius * size, island.seed + seed, island.depth, Paint(island, color));
  };
  spot(.25f, .2f, .36f, 1, .012f, "grassLight");
  spot(-.4f, -.25f, .2f, 4, .014f, "grassLight");
  spot(.42f, -.3f, .16f, 2, .016f, "grassMid");
}
}  // namespace

void Island::Build(Mesh& mesh) const {
  Vec3 middle = GetNode().WorldPosition();
  LandPainter(mesh, *this).Paint();
  AddMeadowSpots(mesh, *this, middle);
  if (!isHill) AddWater(mesh, *this);
}

// A little inside the land, or its shadow would fall on the land itself.
void Island::BuildShell(Mesh& mesh) const {
  constexpr int Steps = 72;
  const Vec3 middle = GetNode().WorldPosition() + Vec3{0, -.06f, 0};
  const float foot = isHill ? HillFoot : SeaLevel;
  for (int i = 0; i < Steps; i++) {
    auto at = [&](int step, float offset, float height) {
      return Beside(StepAngle(step, Steps), offset) + Vec3{0, height, 0};
    };
    const Vec3 a = at(i, -.15f, -.16f), b = at(i + 1, -.15f, -.16f);
    AddTriangle(mesh, middle, a, b, {}, {});
    AddFlat(mesh, a, b, at(i, 0, foot), at(i + 1, 0, foot), {});
  }
}

float Island::FromOutline(Vec3 world) const {
  Vec3 from = world - GetNode().WorldPosition();
  Vec2 flat{from.x, -from.z / depth};
  return flat.Length() - Outline(std::atan2(flat.x, flat.y), radius, seed);
}

Vec3 Island::Beside(float angle, float offset) const {
  return GetNode().WorldPosition() + Around(angle, Outline(angle, radius, seed) + offset, depth);
}
Vec3 Island::EdgeAt(float degrees) const { return Beside(degrees * DegreesToRadians, 0); }

void Sea::Build(Mesh& mesh) const {
  constexpr int Sides = 24, RingCount = 10;
  Color bright = Paint(*this, color), deep = Paint(*this, color + "Deep");
  Vec3 middle = GetNode().WorldPosition() + Vec3{0, SeaLevel, 0};
  auto vertex = [&](int i, int ring) {
    float part = static_cast<float>(ring) / RingCount;
    Vec3 at = middle + Around(StepAngle(i, Sides), part * radius, 1);
    return Vertex{at, {0, 1, 0}, {}, Lerp(bright, deep, Clamp01(part * 1.3f - .1f))};
  };
  for (int i = 0; i < Sides; i++)
    for (int ring = 0; ring < RingCount; ring++) {
      Vertex a = vertex(i, ring), b = vertex(i + 1, ring), c = vertex(i, ring + 1), d = vertex(i + 1, ring + 1);
      mesh.vertices.insert(mesh.vertices.end(), {a, c, b, b, c, d});
    }
}

void Patch::Build(Mesh& mesh) const {
  float height = .008f + .0012f * static_cast<float>(InstanceId() % 8);  // two at one height would flicker
  AddBlob(mesh, GetNode().WorldPosition() + Vec3{0, height, 0}, radius, seed, depth, Paint(*this, color));
}
