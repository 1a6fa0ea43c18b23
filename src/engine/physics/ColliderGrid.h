#pragma once
// Finds colliders by place, seen from above. Each is filed under its centre in one cell of the level whose cells are
// large enough for it, so moving one costs next to nothing. A search looks half a cell farther than its radius, unless
// the grid holds only points.
#include <vector>

#include "base/Math.h"

class ColliderGrid {
 public:
  struct Place {
    int level = -1, cell = -1;
    bool operator==(const Place&) const = default;
  };

  enum Content { Solids, Points };
  explicit ColliderGrid(Content content = Solids);
  Place PlaceOf(Vec3 position, float reach) const;
  void Add(int id, Place place) { levels[place.level].Put(id, place.cell); }
  void Remove(int id, Place place) { levels[place.level].Take(id, place.cell); }

  // Calls visit(id) once for each collider that may be within radius of the line from a to b, and for some others.
  template <class F>
  void ForEachNear(Vec3 a, Vec3 b, float radius, F&& visit) const {
    for (const Level& level : levels) level.ForEachNear(a, b, radius, visit);
  }

 private:
  // Colliders beyond the edge are filed in the outermost cells: still found, only more slowly.
  static constexpr float HalfWidth = 64;  // metres around the middle of the world

  struct Level {
    float size;   // of a cell, in metres
    float reach;  // of the largest that is filed here
    int across;   // cells in a row
    std::vector<std::vector<int>> cells;
    std::vector<int> all;  // the ids of all cells

    int Index(float v) const {  // in this order not-a-number gives 0, where clamp would let it through
      return static_cast<int>(std::min(std::max(0.f, (v + HalfWidth) / size), across - 1.f));
    }
    void Put(int id, int cell);
    void Take(int id, int cell);

    template <class F>
    void ForEachNear(Vec3 a, Vec3 b, float radius, F&& visit) const {
      constexpr size_t Few = 32;  // testing so few is faster than a search
      if (all.size() <= Few) {
        for (int id : all) visit(id);
        return;
      }
      if (a.z > b.z) std::swap(a, b);
      float margin = radius + reach;
      int last = Index(b.z + margin);
      for (int row = Index(a.z - margin); row <= last; row++) {
        auto [left, right] = Columns(a, b, row, margin);
        for (int i = row * across + left; i <= row * across + right; i++)
          for (int id : cells[i]) visit(id);
      }
    }
    struct Span {
      int left, right;
    };
    // The cells of a row that the line from a to b, widened by margin, crosses.
    Span Columns(Vec3 a, Vec3 b, int row, float margin) const;
  };
  std::vector<Level> levels;
};
