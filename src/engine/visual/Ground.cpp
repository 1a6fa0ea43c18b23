#include "engine/visual/Ground.h"

#include <algorithm>
#include <cmath>
#include <tuple>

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

Color Paint(const Ground& ground, std::string_view name) {
  const Soil* own = ground.GetNode().GetInParents<Soil>();
  return Paint(own ? own : SceneSoil(), name);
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

void Meadow::Build(Mesh& mesh) const {
  Vec3 m = GetNode().WorldPosition();
  float r = radius;
  AddFlat(mesh, m + Vec3{-r, 0, r}, m + Vec3{r, 0, r}, m + Vec3{-r, 0, -r}, m + Vec3{r, 0, -r}, Paint(*this, color));
}

void Patch::Build(Mesh& mesh) const {
  float height = .008f + .0012f * static_cast<float>(InstanceId() % 8);  // two at one height would flicker
  AddBlob(mesh, GetNode().WorldPosition() + Vec3{0, height, 0}, radius, seed, depth, Paint(*this, color));
}

void Quilt::Build(Mesh& mesh) const {
  constexpr float Height = .018f, Stitch = .5f, Thickness = .09f;  // above blobs, below roads
  auto add = [&](Vec2 from, Vec2 to, float height, Color color) {
    auto at = [&](float x, float z) { return GetNode().ToWorld({x, height, z}); };
    AddFlat(mesh, at(from.x, to.y), at(to.x, to.y), at(from.x, from.y), at(to.x, from.y), Linear(color).WithAlpha(0));
  };
  Random random(static_cast<uint64_t>(seed));
  for (int i = 0; i < columns * rows; i++) {
    const Color& color = colors[static_cast<size_t>(random.Int(0, static_cast<int>(colors.size())))];
    if (random.Float(0, 1) < .25f) continue;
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

// Through all points, without corners.
Vec3 Road::At(float place) const {
  int last = static_cast<int>(points.size()) - 1, i = std::clamp(static_cast<int>(place), 0, last - 1);
  float t = place - static_cast<float>(i);
  auto point = [&](int k) { return points[static_cast<size_t>(std::clamp(k, 0, last))]; };
  Vec2 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
  Vec2 p = (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) / 2;
  return {p.x, 0, p.y};
}

Vec3 Road::Edge(float place, float side, float layerWidth, float aside) const {
  const Vec3 along = (At(place + .02f) - At(place - .02f)).Normalized();
  const float reach = layerWidth / 2 * (1 + .05f * std::sin(place * 7));
  return GetNode().WorldPosition() + At(place) + Vec3{-along.z, 0, along.x} * (side * reach + aside);
}

void Road::AddLayer(Mesh& mesh, float layerWidth, float height, Color color, float aside) const {
  if (points.size() < 2) return;
  const int pieces = (static_cast<int>(points.size()) - 1) * Pieces;
  auto edge = [&](int i, float side) {
    return Edge(static_cast<float>(i) / Pieces, side, layerWidth, aside) + Vec3{0, height, 0};
  };
  for (int i = 0; i < pieces; i++) AddFlat(mesh, edge(i, 1), edge(i + 1, 1), edge(i, -1), edge(i + 1, -1), color);
  if (boards > 1) return;  // planks are cut straight
  constexpr int Sides = 8;
  for (int end : {0, pieces}) {
    const Vec3 a = edge(end, 1), b = edge(end, -1), middle = (a + b) / 2, across = (a - b) / 2;
    const Vec3 out = Vec3{-across.z, 0, across.x} * (end ? -1.f : 1.f);
    auto rim = [&](int i) {
      const float angle = Pi * static_cast<float>(i) / Sides;
      return middle + across * std::cos(angle) + out * std::sin(angle);
    };
    for (int i = 0; i < Sides; i++)
      AddTriangle(mesh, middle, rim(end ? i + 1 : i), rim(end ? i : i + 1), color, {0, 1, 0});
  }
}

std::optional<Vec2> Road::Crossing(const Road& other, float side, float otherSide, float beyond) const {
  auto line = [&](const Road& road, float of) {
    std::vector<Vec3> all;
    for (size_t i = 0; i <= (road.points.size() - 1) * Pieces; i++)
      all.push_back(road.Edge(static_cast<float>(i) / Pieces, of, road.width, of * beyond));
    return all;
  };
  auto cross = [](Vec3 a, Vec3 b) { return a.x * b.z - a.z * b.x; };
  const std::vector<Vec3> own = line(*this, side), others = line(other, otherSide);
  for (size_t i = 0; i + 1 < own.size(); i++)
    for (size_t k = 0; k + 1 < others.size(); k++) {
      const Vec3 a = own[i + 1] - own[i], b = others[k + 1] - others[k], between = others[k] - own[i];
      const float turn = cross(a, b), s = cross(between, b) / turn, t = cross(between, a) / turn;
      if (s >= 0 && s < 1 && t >= 0 && t < 1)
        return Vec2{static_cast<float>(i) + s, static_cast<float>(k) + t} / static_cast<float>(Pieces);
    }
  return {};
}

// A circle that touches both edges rounds the corner between them: the blunter it is, the larger.
std::optional<Road::Corner> Road::CornerWith(const Road& other, float side, float otherSide) const {
  constexpr float Straight = .995f;  // then one edge goes on as the other
  const auto tip = Crossing(other, side, otherSide, 0);
  if (!tip) return {};
  auto outwards = [](const Road& road, float place, float of) {
    return (road.Edge(place, of, road.width, 0) - road.Edge(place, -of, road.width, 0)).Normalized();
  };
  const float alike = Dot(outwards(*this, tip->x, side), outwards(other, tip->y, otherSide));
  if (alike > Straight) return {};
  // Smaller where a road ends before so large a circle would touch it.
  const float narrow = std::min(width, other.width), least = narrow * .35f;
  float radius = std::max(least, narrow * .45f * std::sqrt((1 + alike) / (1 - alike)));
  auto touch = Crossing(other, side, otherSide, radius);
  for (; !touch && radius > least; touch = Crossing(other, side, otherSide, radius))
    radius = std::max(least, radius * .6f);
  if (!touch) return {};
  return Corner{side, otherSide, *tip, *touch, radius};
}

// Fills the ground between the circle and the edges of both roads.
void Road::AddCorner(Mesh& mesh, const Road& other, const Corner& c, float layerWidth, float height,
                     Color color) const {
  constexpr int Steps = 8;       // of each half
  constexpr float Inside = .1f;  // metres that it reaches below both roads
  const float grown = (layerWidth - width) / 2;
  const Vec3 center = Edge(c.touch.x, c.side, width, c.side * c.radius);
  const Vec3 from = Edge(c.touch.x, c.side, width, 0) - center;
  const Vec3 to = other.Edge(c.touch.y, c.otherSide, other.width, 0) - center;
  const float first = Atan2(from.z, from.x), turn = std::remainder(Atan2(to.z, to.x) - first, 2 * Pi);
  auto inner = [&](int i) {
    const float angle = first + turn * static_cast<float>(i) / (2 * Steps);
    return center + Vec3{std::cos(angle), 0, std::sin(angle)} * (c.radius - grown) + Vec3{0, height, 0};
  };
  auto outer = [&](int i) {
    const float part = static_cast<float>(i) / Steps, aside = grown - Inside;
    const Vec3 at = i < Steps
                        ? Edge(Lerp(c.touch.x, c.tip.x, part), c.side, width, c.side * aside)
                        : other.Edge(Lerp(c.tip.y, c.touch.y, part - 1), c.otherSide, other.width, c.otherSide * aside);
    return at + Vec3{0, height, 0};
  };
  for (int i = 0; i < 2 * Steps; i++) {
    const int a = turn < 0 ? i + 1 : i, b = turn < 0 ? i : i + 1;
    AddFlat(mesh, inner(a), inner(b), outer(a), outer(b), color);
  }
}

void Road::AddCorners(Mesh& mesh, float layerWidth, float height, Color color) const {
  auto canMeet = [](const Road& road) { return road.boards <= 1 && road.points.size() > 1; };
  for (const Component* component : World::Running<Road>()) {
    const Road& other = *static_cast<const Road*>(component);
    if (other.InstanceId() <= InstanceId() || !canMeet(*this) || !canMeet(other) ||
        GetNode().GetInParents<Soil>() != other.GetNode().GetInParents<Soil>())
      continue;
    for (float side : {-1.f, 1.f})
      for (float otherSide : {-1.f, 1.f})
        if (const auto corner = CornerWith(other, side, otherSide))
          AddCorner(mesh, other, *corner, layerWidth, height, color);
  }
}

void Road::Build(Mesh& mesh) const {
  for (const auto& [grown, height, color] : {std::tuple{.5f, .02f, "grassDark"}, {.22f, .032f, "cliffSoft"}}) {
    AddLayer(mesh, width + grown, height, Paint(*this, color));
    AddCorners(mesh, width + grown, height, Paint(*this, color));
  }
  BuildSurface(mesh, .044f);
  for (int i = 1; i < boards; i++)
    AddLayer(mesh, .07f, .05f, Paint(*this, "cliffDark"),
             width * (static_cast<float>(i) / static_cast<float>(boards) - .5f));
}

void Road::BuildSurface(Mesh& mesh, float height) const {
  AddLayer(mesh, width, height, Paint(*this, "path"));
  AddCorners(mesh, width, height, Paint(*this, "path"));
}

bool Road::Covers(Vec3 world, float grown) const {
  constexpr float Step = .1f;
  const Vec3 from = (world - GetNode().WorldPosition()).OnGround();
  for (float place = 0; place < static_cast<float>(points.size()) - 1; place += Step)
    if (Distance(At(place), from) < width / 2 + grown) return true;
  return false;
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
