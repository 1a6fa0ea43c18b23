#include "engine/physics/ColliderGrid.h"

ColliderGrid::ColliderGrid(Content content) {
  for (float size : {2.f, 8.f, 32.f, 2 * HalfWidth}) {
    int across = static_cast<int>(2 * HalfWidth / size);
    levels.push_back(
        {size, content == Points ? 0 : size / 2, across, std::vector<std::vector<int>>(across * across), {}});
  }
}

ColliderGrid::Place ColliderGrid::PlaceOf(Vec3 position, float reach) const {
  int level = 0, largest = static_cast<int>(levels.size()) - 1;
  while (level < largest && reach > levels[level].size / 2) level++;
  const Level& l = levels[level];
  return {level, l.Index(position.z) * l.across + l.Index(position.x)};
}

void ColliderGrid::Level::Put(int id, int cell) {
  cells[cell].push_back(id);
  all.push_back(id);
}

void ColliderGrid::Level::Take(int id, int cell) {
  for (auto* ids : {&cells[cell], &all}) {
    *std::find(ids->begin(), ids->end(), id) = ids->back();
    ids->pop_back();
  }
}

ColliderGrid::Level::Span ColliderGrid::Level::Columns(Vec3 a, Vec3 b, int row, float margin) const {
  float from = a.x, to = b.x, depth = b.z - a.z;
  if (across > 1 && depth > size) {  // a line that stays in a row or two gains nothing
    float start = row * size - HalfWidth, slope = (b.x - a.x) / depth;
    if (row > 0) from = a.x + slope * std::clamp(start - margin - a.z, 0.f, depth);
    if (row < across - 1) to = a.x + slope * std::clamp(start + size + margin - a.z, 0.f, depth);
  }
  return {Index(std::min(from, to) - margin), Index(std::max(from, to) + margin)};
}
