#include "engine/navigation/NavigationGround.h"

#include "engine/physics/ColliderShape.h"

namespace {
constexpr float Far = 4;  // metres up to which clearance is measured; more makes obstacles slower to place
constexpr float Hole = -NavigationGround::CellSize / 2;  // clearance in the first cell without ground

ColliderShape ShapeOf(const GroundBox& box) { return ColliderShape::Box(box.size, box.degrees); }

// Seen from above; negative inside.
float DistanceTo(const ColliderShape& shape, const GroundBox& box, Vec3 point) {
  return NearestSurface(shape.Heightened(Far * 4), (point - box.center).OnGround()).distance;
}
}  // namespace

std::optional<NavigationArea> FindNavigationArea(std::string_view name) {
  if (name == "Walkable") return NavigationArea::Walkable;
  if (name == "Not Walkable") return NavigationArea::NotWalkable;
  return {};
}

void NavigationGround::Build(std::span<const GroundPiece> pieces) {
  Resize(pieces);
  for (const GroundPiece& piece : pieces) Lay(piece);
  MeasureEdges();
  CutObstacles();
}

void NavigationGround::Resize(std::span<const GroundPiece> pieces) {
  Vec3 low, high;
  for (size_t i = 0; i < pieces.size(); i++) {
    const GroundBox& box = pieces[i].box;
    float reach = ShapeOf(box).Reach();
    Vec3 a = box.center - Vec3{reach, 0, reach}, b = box.center + Vec3{reach, 0, reach};
    low = i ? Vec3{std::min(low.x, a.x), 0, std::min(low.z, a.z)} : a;
    high = i ? Vec3{std::max(high.x, b.x), 0, std::max(high.z, b.z)} : b;
  }
  // Two cells more on each side: the outermost are never walkable, so that neighbours need no check.
  corner = {std::floor(low.x / CellSize - 2) * CellSize, 0, std::floor(low.z / CellSize - 2) * CellSize};
  columns = CeilToInt((high.x - corner.x) / CellSize) + 2;
  rows = CeilToInt((high.z - corner.z) / CellSize) + 2;
  height.assign(columns * rows, 0);
  area.assign(columns * rows, NavigationArea::None);
}

NavigationGround::CellRange NavigationGround::CellsNear(Vec3 center, float reach) const {
  auto index = [](float v, int count) { return std::clamp(FloorToInt(v / CellSize), 0, count - 1); };
  Vec3 low = center - corner - Vec3{reach, 0, reach}, high = center - corner + Vec3{reach, 0, reach};
  return {index(low.x, columns), index(high.x, columns), index(low.z, rows), index(high.z, rows)};
}

template <class F>
void NavigationGround::ForEachCell(const CellRange& range, F&& visit) const {
  for (int row = range.top; row <= range.bottom; row++)
    for (int cell = row * columns + range.left; cell <= row * columns + range.right; cell++) visit(cell);
}

void NavigationGround::Lay(const GroundPiece& piece) {
  ColliderShape shape = ShapeOf(piece.box);
  float top = piece.box.center.y + piece.box.size.y / 2;
  ForEachCell(CellsNear(piece.box.center, shape.Reach()), [&](int cell) {
    bool isCovered = area[cell] != NavigationArea::None && height[cell] > top;
    if (isCovered || DistanceTo(shape, piece.box, Center(cell)) > 0) return;
    height[cell] = top;
    area[cell] = piece.area;
  });
}

bool NavigationGround::IsStep(int from, int to) const {
  return area[from] == area[to] && std::fabs(height[from] - height[to]) <= StepHeight;
}

// Only cells on a border can be the nearest hole for others, so distances are measured only from them.
void NavigationGround::MeasureEdges() {
  edge.assign(columns * rows, Far);
  for (int row = 1; row < rows - 1; row++)
    for (int cell = row * columns + 1; cell < (row + 1) * columns - 1; cell++) {
      bool isBorder = false;
      for (int next : {cell - 1, cell + 1, cell - columns, cell + columns}) isBorder |= !IsStep(cell, next);
      if (isBorder) MeasureEdgeAt(cell);
    }
  for (int cell = 0; cell < columns * rows; cell++)
    if (area[cell] != NavigationArea::Walkable) edge[cell] = Hole;
}

void NavigationGround::MeasureEdgeAt(int hole) {
  Vec3 middle = Center(hole);
  ForEachCell(CellsNear(middle, Far), [&](int cell) {
    if (IsStep(hole, cell)) return;
    edge[cell] = std::min(edge[cell], (Center(cell) - middle).OnGround().Length() - CellSize / 2);
  });
}

int NavigationGround::AddObstacle(const GroundBox& box) {
  size_t id = 0;
  while (id < obstacles.size() && obstacles[id].stands) id++;
  if (id == obstacles.size()) obstacles.emplace_back();
  obstacles[id] = {box, true};
  CutObstacles();
  return static_cast<int>(id);
}

void NavigationGround::RemoveObstacle(int id) {
  obstacles[id].stands = false;
  CutObstacles();
}

void NavigationGround::CutObstacles() {
  clearance = edge;
  for (const auto& [box, stands] : obstacles) {
    if (!stands) continue;
    const ColliderShape shape = ShapeOf(box);
    ForEachCell(CellsNear(box.center, shape.Reach() + Far),
                [&](int cell) { clearance[cell] = std::min(clearance[cell], DistanceTo(shape, box, Center(cell))); });
  }
  FindRegions();
  version++;
}

Vec3 NavigationGround::Center(int cell) const {
  return {corner.x + (cell % columns + 0.5f) * CellSize, height[cell], corner.z + (cell / columns + 0.5f) * CellSize};
}

// Interpolates between the four cells around it.
NavigationGround::Sample NavigationGround::At(Vec3 point) const {
  float x = (point.x - corner.x) / CellSize - 0.5f, z = (point.z - corner.z) / CellSize - 0.5f;
  if (!(x >= 0 && z >= 0 && x < columns - 1 && z < rows - 1)) return {Hole, {}};
  int column = static_cast<int>(x), row = static_cast<int>(z);
  const float* c = &clearance[row * columns + column];
  x -= column;
  z -= row;
  float near = Lerp(c[0], c[1], x), far = Lerp(c[columns], c[columns + 1], x);
  return {Lerp(near, far, z), {Lerp(c[1] - c[0], c[columns + 1] - c[columns], z), 0, far - near}};
}

// The clearance at a sample tells how far away the next one may be.
bool NavigationGround::IsFree(Vec3 a, Vec3 b) const {
  // A line along a wall must not fail by the grid's coarseness, nor lead through a gap that Walk closes.
  constexpr float Slack = 0.04f;
  Vec3 way = (b - a).OnGround();
  float length = way.Length();
  Vec3 direction = length > 0 ? way / length : Vec3{};
  for (float at = 0;;) {
    float room = At(a + direction * at).clearance - (Margin - Slack);
    if (room < 0) return false;
    if (at >= length) return true;
    at = std::min(length, at + std::max(room, CellSize));
  }
}

namespace {
constexpr float Rescue = 0.05f;  // metres a step out of a building that now stands here
}

// In pieces no longer than the margin, after each of which edges push the agent away.
Vec3 NavigationGround::Slide(Vec3 at, Vec3 way) const {
  const float length = way.Length();
  const int pieces = 1 + ToInt(length / Margin);
  for (int i = 0; i < pieces; i++) {
    at += way / static_cast<float>(pieces);
    Sample here = At(at);
    for (int k = 0; k < 2 && here.clearance < Margin; k++) {
      at += here.uphill.Normalized() * std::min(Margin - here.clearance, length / pieces + Rescue);
      here = At(at);
    }
  }
  return at;
}

Vec3 NavigationGround::Walk(Vec3 from, Vec3 by) const {
  constexpr float Enough = Margin - 0.05f;  // in a narrow corner one edge presses towards the other
  const Vec3 way = by.OnGround();
  Vec3 to = Slide(from, way);
  const float before = At(from).clearance, after = At(to).clearance;
  const int region = RegionOf(from);
  const bool isStuck = !region || (after < Enough && after <= before);
  // The gap is too narrow: an agent that squeezed through could not return.
  if (before >= Enough && (isStuck || RegionOf(to) != region)) return from;
  if (isStuck) {
    // Off the ground, or where two edges press against each other: no slope leads out, only the nearest ground does.
    const Vec3 out = Nearest(from, Far).value_or(from) - from;
    to = from + out * std::min(1.f, (way.Length() + Rescue) / std::max(out.Length(), Rescue));
  }
  to.y = height[CellUnder(to)];
  return to;
}

int NavigationGround::CellUnder(Vec3 point) const {
  // In this order not-a-number gives 1, where clamp would let it through.
  auto inside = [](float v, int count) { return static_cast<int>(std::min(std::max(1.f, v / CellSize), count - 2.f)); };
  return inside(point.z - corner.z, rows) * columns + inside(point.x - corner.x, columns);
}

int NavigationGround::CellOf(Vec3 point) const {
  int under = CellUnder(point), best = under;
  if (IsWalkable(under)) return under;
  float nearest = 1e9f;
  for (int row : {-columns, 0, columns})
    for (int cell : {under + row - 1, under + row, under + row + 1}) {
      if (!IsWalkable(cell)) continue;
      float distance = (Center(cell) - point).OnGround().SquaredLength();
      if (distance < nearest) {
        nearest = distance;
        best = cell;
      }
    }
  return best;
}

std::optional<Vec3> NavigationGround::Nearest(Vec3 point, float distance, int wanted) const {
  if (IsWalkable(point) && (!wanted || RegionOf(point) == wanted)) {
    Vec3 on{point.x, height[CellUnder(point)], point.z};
    if (std::fabs(on.y - point.y) <= distance) return on;
  }
  int cell = -1;
  for (float reach = 2; cell < 0; reach *= 4) {  // most are found close by
    cell = NearestCell(point, std::min(reach, distance + CellSize), wanted);
    if (reach > distance) break;
  }
  if (cell < 0) return {};
  // The middle of that cell is walkable and the point is not: the edge lies between.
  Vec3 on = Center(cell), off = {point.x, on.y, point.z};
  for (int i = 0; i < 6; i++) {
    Vec3 middle = (on + off) / 2;
    (IsWalkable(middle) && IsFree(on, middle) ? on : off) = middle;
  }
  if (Distance(on, point) > distance) return {};
  return on;
}

int NavigationGround::NearestCell(Vec3 point, float within, int wanted) const {
  int best = -1;
  ForEachCell(CellsNear(point, within), [&](int cell) {
    if (!IsWalkable(cell) || (wanted && region[cell] != wanted)) return;
    float away = Distance(Center(cell), point);
    if (away < within) {
      within = away;
      best = cell;
    }
  });
  return best;
}

int NavigationGround::RegionOf(Vec3 point) const { return region[CellOf(point)]; }

// A small closed region does not count as ground: an agent pushed into it would be stuck for ever.
void NavigationGround::FindRegions() {
  constexpr size_t Smallest = 64;  // cells
  region.assign(CellCount(), 0);
  std::vector<int> cells;
  int count = 0;
  for (int start = 0; start < CellCount(); start++) {
    if (region[start] || !IsWalkable(start)) continue;
    region[start] = ++count;
    cells = {start};
    for (size_t i = 0; i < cells.size(); i++)
      ForEachNeighbour(cells[i], [&](int next) {
        if (region[next]) return;
        region[next] = count;
        cells.push_back(next);
      });
    if (cells.size() < Smallest)
      for (int cell : cells) {
        region[cell] = 0;
        clearance[cell] = Hole;
      }
  }
}

NavigationArea NavigationGround::AreaOf(int cell) const {
  return area[cell] == NavigationArea::Walkable && !IsWalkable(cell) ? NavigationArea::None : area[cell];
}

// Rows of equal cells become strips, and equal strips below one another are merged.
GroundTriangles NavigationGround::Triangles() const {
  struct Strip {
    int left, right, top;
    NavigationArea area;
    float height;
    bool IsLike(const Strip& other) const { return area == other.area && height == other.height; }
  };
  GroundTriangles mesh;
  auto finish = [&](const Strip& s, int bottom) {
    int first = static_cast<int>(mesh.vertices.size());
    for (auto [x, z] : {std::pair{s.left, s.top}, {s.left, bottom}, {s.right, bottom}, {s.right, s.top}})
      mesh.vertices.push_back({corner.x + x * CellSize, s.height, corner.z + z * CellSize});
    for (int i : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + i);
    mesh.areas.insert(mesh.areas.end(), 2, s.area);
  };
  auto stripsOf = [&](int row) {
    std::vector<Strip> strips;
    for (int column = 0; column < columns; column++) {
      const int cell = row * columns + column;
      const Strip next{column, column + 1, row, AreaOf(cell), height[cell]};
      if (next.area == NavigationArea::None) continue;
      if (!strips.empty() && strips.back().right == column && strips.back().IsLike(next))
        strips.back().right++;
      else
        strips.push_back(next);
    }
    return strips;
  };
  std::vector<Strip> above;
  for (int row = 0; row < rows; row++) {
    std::vector<Strip> here = stripsOf(row);
    for (const Strip& s : above) {
      auto below = std::ranges::find_if(
          here, [&](const Strip& h) { return h.left == s.left && h.right == s.right && h.IsLike(s); });
      if (below == here.end())
        finish(s, row);
      else
        below->top = s.top;
    }
    above = std::move(here);
  }
  return mesh;  // the last row is never ground
}
