#pragma once
// GPU textures of the letter and sprite pages. Only what was added since the last frame is copied. There is one
// instance for the whole run: large pictures are kept nowhere else.
#include <cstddef>
#include <vector>

struct PixelPage;

class PageTextures {
 public:
  PageTextures() = default;
  ~PageTextures();
  PageTextures(const PageTextures&) = delete;

  // Call it after the layout of everything to be drawn, which fills the pages.
  void Update();
  unsigned Letters(int page) const { return letters[static_cast<size_t>(page)]; }  // coverage in red
  unsigned Sprites(int page) const { return sprites[static_cast<size_t>(page)]; }  // premultiplied alpha

 private:
  std::vector<unsigned> letters, sprites;
};
