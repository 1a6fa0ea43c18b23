#pragma once
// The pictures of windows and texts, by name: every PNG below the content's `icons` folder, under its file name. Find
// reads no pixels; they are read and packed before the sprite is first drawn. Alpha is premultiplied, so that edges
// stay clean when they are scaled.
#include <optional>
#include <string>
#include <string_view>

#include "ui/PixelPages.h"

struct PackedSprite : PagePlace {  // uv is empty when the file cannot be read
  Vec2 size;                       // pixels
};
struct Sprite {  // never destroyed, so an Image may keep the pointer
  std::string file;
  float border = 0;  // corners that keep their shape when the picture is stretched, in pixels; 0: stretched as a whole
  mutable std::optional<PackedSprite> packed;  // once it has been drawn
};

namespace SpriteSheet {
const Sprite* Find(std::string_view name);  // null when there is none: not an error
const PackedSprite& Pack(const Sprite& sprite);
// Loads the next sprites on the worker. Called once a frame, so that windows do not wait for their pictures.
void PackNext();
std::vector<PixelPage>& Pages();  // four bytes a pixel: red, green, blue, opacity
}  // namespace SpriteSheet
