#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/World.h"
#include "engine/visual/Ground.h"
#include "engine/visual/GroundMesh.h"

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
