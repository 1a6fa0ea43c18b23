#pragma once
// Where one can walk. The ground is a grid seen from above; each cell knows how far its middle is from the nearest
// edge, wall or building. That one number says what is walkable, how far a line runs free, and which way leads out of a
// wall.
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "base/Math.h"

// The names that content gives to kinds of ground.
enum class NavigationArea : uint8_t { None, Walkable, NotWalkable };
std::optional<NavigationArea> FindNavigationArea(std::string_view name);  // "Walkable", "Not Walkable"

// A box turned about the vertical axis; degrees.
struct GroundBox {
  Vec3 center, size;
  float degrees = 0;
};
struct GroundPiece {
  GroundBox box;  // one walks on its top
  NavigationArea area = NavigationArea::Walkable;
};

// The ground as triangles, one area for each three indices. Walkable ground is only where the middle of a walker can
// be: without walls, buildings and the margin beside them and along edges.
struct GroundTriangles {
  std::vector<Vec3> vertices;
  std::vector<int> indices;
  std::vector<NavigationArea> areas;
};

class NavigationGround {
 public:
  static constexpr float CellSize = 0.5f;  // half of it makes ways four times as expensive to find
  // The middle of a walker keeps this far from edges and walls. Gaps narrower than twice this are closed.
  static constexpr float Margin = 0.4f;
  static constexpr float StepHeight = 0.4f;  // higher differences between pieces are walls

  NavigationGround() { Build({}); }  // no place to walk on
  void Build(std::span<const GroundPiece> pieces);
  // Walls and buildings cut the ground while they stand. Their height does not matter.
  int AddObstacle(const GroundBox& box);
  void RemoveObstacle(int id);
  // Takes effect at the next CutObstacles: one call is enough for any number of moves.
  void MoveObstacle(int id, const GroundBox& box) { obstacles[static_cast<size_t>(id)].box = box; }
  void CutObstacles();
  int Version() const { return version; }  // grows with every change

  bool IsWalkable(Vec3 point) const { return At(point).clearance >= Margin; }
  bool IsWalkable(int cell) const { return clearance[cell] >= Margin; }
  // Whether one can walk from a to b in a straight line.
  bool IsFree(Vec3 a, Vec3 b) const;
  // The end of a step that starts at from: it slides along edges, and leads out of a building that was placed there.
  Vec3 Walk(Vec3 from, Vec3 by) const;
  // The walkable point nearest to this one, at most so far away; in one region only when that is given.
  std::optional<Vec3> Nearest(Vec3 point, float distance, int region = 0) const;

  int CellCount() const { return static_cast<int>(clearance.size()); }
  int CellOf(Vec3 point) const;  // a walkable one whenever the point is
  Vec3 Center(int cell) const;
  // Calls visit(cell) for each walkable one of the four cells beside this one.
  template <class F>
  void ForEachNeighbour(int cell, F&& visit) const {
    for (int next : {cell - 1, cell + 1, cell - columns, cell + columns})
      if (IsWalkable(next)) visit(next);  // the outermost cells never are, so next is always inside
  }
  int RegionOf(Vec3 point) const;  // one can walk between two points when it is the same; 0 off the ground
  GroundTriangles Triangles() const;

 private:
  struct Sample {
    float clearance;
    Vec3 uphill;  // the direction in which it grows, not of length one
  };
  struct Obstacle {
    GroundBox box;
    bool stands = false;
  };
  struct CellRange {
    int left, right, top, bottom;
  };
  Sample At(Vec3 point) const;
  Vec3 Slide(Vec3 at, Vec3 way) const;
  int CellUnder(Vec3 point) const;
  int NearestCell(Vec3 point, float within, int region) const;
  CellRange CellsNear(Vec3 center, float reach) const;
  template <class F>
  void ForEachCell(const CellRange& range, F&& visit) const;
  void Resize(std::span<const GroundPiece> pieces);
  void Lay(const GroundPiece& piece);
  bool IsStep(int from, int to) const;
  void MeasureEdges();
  void MeasureEdgeAt(int hole);
  void FindRegions();
  NavigationArea AreaOf(int cell) const;

  Vec3 corner;  // of the grid, at its smallest x and z
  int columns = 0, rows = 0, version = 0;
  std::vector<float> height, edge, clearance;  // edge: what clearance is without obstacles
  std::vector<NavigationArea> area;
  std::vector<Obstacle> obstacles;
  std::vector<int> region;
};
