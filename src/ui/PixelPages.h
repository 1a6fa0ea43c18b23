#pragma once
// Texture atlases, which pack small pictures so that a whole screen needs few textures. Letters (one byte a pixel) and
// sprites (four) have separate pages; the renderer uploads what has changed.
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <vector>

#include "base/Math.h"

using PixelMemory = std::unique_ptr<uint8_t[], decltype(&std::free)>;

struct PixelPage {
  static constexpr int Size = 2048;  // pixels each way; all phones that run the game support it

  PixelMemory pixels{nullptr, std::free};  // freed once the page is full and uploaded
  int width = Size, height = Size;
  Rect changed;                     // in pixels, since the last upload, which resets it to {}
  int x = 0, y = 0, rowHeight = 0;  // the next free place, and the height of its row
  Rect Used() const { return {0, 0, static_cast<float>(width), static_cast<float>(y + rowHeight)}; }
  bool IsFull() const { return y == height; }
};

struct PagePlace {
  Rect uv;  // part of the page, 0 to 1; empty if too large for any page
  uint8_t page = 0;
};

class PixelPages {
 public:
  // Keeps `gap` transparent pixels around each picture, so that filtering does not mix neighbours.
  PixelPages(int bytesPerPixel, int gap) : bytesPerPixel(bytesPerPixel), gap(gap) {}

  PagePlace Add(int width, int height, const uint8_t* rows, int stride);
  PagePlace AddPage(int width, int height, PixelMemory pixels);  // a picture that is a page by itself
  void Clear() { pages.clear(); }
  std::vector<PixelPage>& All() { return pages; }

 private:
  int bytesPerPixel, gap;
  std::vector<PixelPage> pages;
};
