#include "ui/DrawList.h"

#include <algorithm>
#include <cmath>

#include "engine/visual/Camera.h"

namespace {
bool HidesAll(const DrawItem& item, Vec2 screen) {
  const BoxStyle& s = item.style;
  const bool isSolid = item.kind == DrawItem::Box ? s.radius <= 0 && s.line <= 0 && s.bottom.a >= 1
                                                  : item.kind == DrawItem::Texture && item.page == Camera::BlurredWorld;
  const bool isWhole = s.top.a >= 1 && item.alpha >= 1 && item.fill >= 1 && item.roundRadius <= 0;
  if (!isSolid || !isWhole || item.right.y != 0 || item.down.x != 0) return false;
  constexpr float Off = .01f;  // by rounding
  const Vec2 half{std::fabs(item.right.x) + Off, std::fabs(item.down.y) + Off};
  const Rect seen =
      item.clip.Grown(Off).Intersection({item.center.x - half.x, item.center.y - half.y, 2 * half.x, 2 * half.y});
  return seen.x <= 0 && seen.y <= 0 && seen.Right() >= screen.x && seen.Bottom() >= screen.y;
}
}  // namespace

bool DrawList::DropHidden() {
  auto cover = std::find_if(items.rbegin(), items.rend(), [&](const DrawItem& i) { return HidesAll(i, screen); });
  if (cover == items.rend()) return false;
  items.erase(items.begin(), cover.base() - 1);
  return true;
}
