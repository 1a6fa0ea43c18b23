#pragma once
// The pages of letters and sprites in the card's memory. Only what was added since the last frame is copied. There is
// one for the whole run: large pictures are kept nowhere else.
#include <cstddef>
#include <vector>

struct PixelPage;

class PageTextures {
 public:
  PageTextures() = default;
  ~PageTextures();
  PageTextures(const PageTextures&) = delete;

  // To be called after everything to be drawn was laid out, since that fills the pages.
  void Update();
  unsigned Letters(int page) const { return letters[static_cast<size_t>(page)]; }  // coverage in red
  unsigned Sprites(int page) const { return sprites[static_cast<size_t>(page)]; }  // premultiplied by their opacity

 private:
  std::vector<unsigned> letters, sprites;
};
