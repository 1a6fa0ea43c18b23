// Hollows for the things that are still to come, below the cells of a list: as many as there is room for.
#include "ui/Graphics.h"

namespace {
class EmptyPlaces : public Box {
 public:
  Vec2 cell{150, 150};    // one step of the list that lies on them
  Vec2 hollow{118, 118};  // in the middle of each cell
  Vec2 start;             // of the first cell
  int columns = 0;        // 0: as many as fit
  bool stretch = false;   // cells grow wider until they fill the row
  RECORD_OF(EmptyPlaces, Box, cell, hollow, start, columns, stretch)

  void PaintIn(Painter& painter, const Rect& rect, Color tint) override {
    const float width = rect.w - start.x * (stretch ? 2 : 1);
    const int across = columns ? columns : std::max(1, FloorToInt(width / cell.x));
    const Vec2 step{stretch ? width / static_cast<float>(across) : cell.x, cell.y};
    for (float y = start.y; y < rect.h; y += step.y)
      for (int i = 0; i < across; i++) {
        const Vec2 at = Vec2{start.x + step.x * static_cast<float>(i), y} + (step - hollow) / 2;
        Box::PaintIn(painter, {rect.x + at.x, rect.y + at.y, hollow.x, hollow.y}, tint);
      }
  }
};
REGISTER(Component, EmptyPlaces);
}  // namespace
