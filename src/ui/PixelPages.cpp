#include "ui/PixelPages.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace {
constexpr int Size = PixelPage::Size;

// Makes room for a picture of that size, with its gaps; false when the page is full.
bool Reserve(PixelPage& page, int width, int height) {
  if (page.x + width > page.width) {
    page.x = 0;
    page.y += std::exchange(page.rowHeight, 0);
  }
  return page.y + height <= page.height;
}

Rect Around(Rect a, Rect b) {
  if (a.w == 0) return b;
  float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}
}  // namespace

PagePlace PixelPages::Add(int width, int height, const uint8_t* rows, int stride) {
  int fullWidth = width + 2 * gap, fullHeight = height + 2 * gap;
  if (std::max(fullWidth, fullHeight) > Size) return {};
  auto found = std::ranges::find_if(pages, [&](PixelPage& page) { return Reserve(page, fullWidth, fullHeight); });
  if (found == pages.end()) {
    // calloc gets its memory from the system when first touched: a page costs only what is on it.
    found = pages.emplace(found);
    found->pixels.reset(static_cast<uint8_t*>(std::calloc(size_t(Size) * Size, bytesPerPixel)));
  }
  PixelPage& page = *found;
  int left = page.x + gap, top = page.y + gap;
  for (int row = 0; row < height; ++row)
    std::memcpy(&page.pixels[(size_t(top + row) * Size + left) * bytesPerPixel], rows + row * stride,
                width * bytesPerPixel);
  page.x += fullWidth;
  page.rowHeight = std::max(page.rowHeight, fullHeight);

  Rect place{float(left), float(top), float(width), float(height)};
  const Rect around = place.Grown(float(gap + 1));  // the clear gap too: the texture may hold old pixels there
  page.changed = Around(page.changed, around.Intersection({0, 0, Size, Size}));
  constexpr float Unit = 1.f / Size;
  return {{place.x * Unit, place.y * Unit, place.w * Unit, place.h * Unit}, uint8_t(found - pages.begin())};
}

PagePlace PixelPages::AddPage(int width, int height, PixelMemory pixels) {
  if (std::max(width, height) > Size) return {};
  PixelPage& page = pages.emplace_back();
  page.pixels = std::move(pixels);
  page.width = width;
  page.height = page.y = height;  // full
  page.changed = page.Used();
  return {{0, 0, 1, 1}, uint8_t(pages.size() - 1)};
}
