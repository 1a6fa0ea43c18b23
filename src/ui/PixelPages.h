#pragma once
// Large pictures that small ones are packed into, so that a whole screen needs few textures. Letters (one byte a pixel)
// and sprites (four) each fill pages of their own; the renderer copies what has changed.
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

#include "base/Math.h"

using PixelMemory = std::unique_ptr<uint8_t[], decltype(&std::free)>;

struct PixelPage {
  static constexpr int Size = 2048;  // pixels each way: every phone that runs the game takes it

  PixelMemory pixels{nullptr, std::free};  // none once the page is full and the card has it
  int width = Size, height = Size;
  Rect changed;                     // in pixels, since the renderer last took it and made it {}
  int x = 0, y = 0, rowHeight = 0;  // the next free place, and the height of its row
  Rect Used() const { return {0, 0, static_cast<float>(width), static_cast<float>(y + rowHeight)}; }
  bool IsFull() const { return y == height; }
};

struct PagePlace {
  Rect uv;  // part of the page, 0 to 1; empty for what no page can hold
  uint8_t page = 0;
};

class PixelPages {
 public:
  // `gap` clear pixels stay free around each picture: less of it, and smaller copies of the page mix neighbours.
  PixelPages(int bytesPerPixel, int gap) : bytesPerPixel(bytesPerPixel), gap(gap) {}

  PagePlace Add(int width, int height, const uint8_t* rows, int stride);
  PagePlace AddPage(int width, int height, PixelMemory pixels);  // a picture that is a page by itself
  void Clear() { pages.clear(); }
  std::vector<PixelPage>& All() { return pages; }

 private:
  int bytesPerPixel, gap;
  std::vector<PixelPage> pages;
};
