#include "ui/ClosingWindows.h"

#include <algorithm>
#include <cmath>

#include "base/Time.h"
#include "ui/Canvas.h"
#include "ui/text/GlyphPages.h"

namespace {
constexpr double Seconds = 0.14;
constexpr float Shrinks = .05f;

// Veils and backgrounds: they only fade.
bool FillsScreen(const DrawItem& item) { return std::fabs(item.right.x) * 2 >= Canvas::Size().x; }

Vec2 MiddleOf(const std::vector<DrawItem>& picture) {
  Vec2 from = Canvas::Size(), to;
  for (const DrawItem& item : picture) {
    if (FillsScreen(item)) continue;
    const Vec2 half{std::fabs(item.right.x) + std::fabs(item.down.x), std::fabs(item.right.y) + std::fabs(item.down.y)};
    from = {std::min(from.x, item.center.x - half.x), std::min(from.y, item.center.y - half.y)};
    to = {std::max(to.x, item.center.x + half.x), std::max(to.y, item.center.y + half.y)};
  }
  return (from + to) / 2;
}
}  // namespace

void ClosingWindows::Add(const RectTransform& window) {
  for (Seen& s : seen) s.isClosing |= s.window == window.InstanceId();
}

void ClosingWindows::BeginFrame(const DrawList& last) {
  const size_t dropped = itemCount - std::min(itemCount, last.items.size());
  auto item = [&](size_t i) {
    return last.items.begin() + static_cast<std::ptrdiff_t>(std::max(i, dropped) - dropped);
  };
  for (auto s = seen.begin(); s != seen.end(); ++s) {
    if (!s->isClosing || s->end <= dropped) continue;
    auto above = std::find_if(s, seen.end(), [](const Seen& other) { return !other.isClosing; });
    std::vector<DrawItem> picture(item(s->begin), item(s->end));
    const Vec2 middle = MiddleOf(picture);
    closing.push_back({std::move(picture), middle, above == seen.end() ? 0 : above->window, paintedAt});
  }
  std::erase_if(closing, [](const Closing& c) { return Time.real - c.since >= Seconds; });
  if (std::exchange(letters, GlyphPages::Edition()) != letters) closing.clear();
  paintedAt = Time.real;
  seen.clear();
}

void ClosingWindows::BeginWindow(const RectTransform& window, DrawList& list) {
  if (!seen.empty()) seen.back().end = list.items.size();
  PaintBelow(window.InstanceId(), list);
  seen.push_back({window.InstanceId(), list.items.size(), 0, false});
}

void ClosingWindows::EndFrame(DrawList& list) {
  if (!seen.empty()) seen.back().end = list.items.size();
  PaintBelow(0, list);
  itemCount = list.items.size();
}

void ClosingWindows::PaintBelow(int window, DrawList& list) const {
  for (const Closing& c : closing) {
    if (c.above != window) continue;
    const auto gone = static_cast<float>((Time.real - c.since) / Seconds);
    const float scale = 1 - Shrinks * gone * gone;
    for (DrawItem item : c.picture) {
      item.alpha *= 1 - gone * gone;
      if (!FillsScreen(item)) {
        item.center = c.middle + (item.center - c.middle) * scale;
        item.right = item.right * scale;
        item.down = item.down * scale;
      }
      list.items.push_back(item);
    }
  }
}
