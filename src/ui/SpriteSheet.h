#pragma once
// The pictures of windows and texts, by name: every PNG below the content's `icons` folder, under its file name. Asking
// whether one exists reads nothing; its pixels are read and packed before it is drawn for the first time. They are
// premultiplied by their opacity, so that edges stay clean when they are scaled.
#include <optional>
#include <string>
#include <string_view>

#include "ui/PixelPages.h"

struct PackedSprite : PagePlace {  // uv is empty when the file cannot be read
  Vec2 size;                       // pixels
};
struct Sprite {  // lives as long as the program, so that a picture may keep what it found
  std::string file;
  float border = 0;  // corners that keep their shape when the picture is stretched, in pixels; 0: stretched as a whole
  mutable std::optional<PackedSprite> packed;  // once it has been drawn
};

namespace SpriteSheet {
const Sprite* Find(std::string_view name);  // null when there is none: not an error
const PackedSprite& Pack(const Sprite& sprite);
// The next ones, if any are left: once a frame, so that no window waits for its pictures. The worker reads them.
void PackNext();
std::vector<PixelPage>& Pages();  // four bytes a pixel: red, green, blue, opacity
}  // namespace SpriteSheet
