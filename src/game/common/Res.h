#pragma once
// Puts a picture on a window's image, or on a sign in the world, by its asset location.
#include <string_view>

class Image;
class WorldText;

namespace Util::Res {
// An empty location clears it; an unknown one leaves it as it was.
void LoadSprite(Image& image, std::string_view assetPath);
void LoadSprite(WorldText& sign, std::string_view assetPath);
}  // namespace Util::Res
