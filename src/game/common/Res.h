#pragma once
// Puts a picture on a window's image, or on a sign in the world, by its asset location.
#include <functional>
#include <string_view>

class Component;
class Image;
class WorldText;

namespace Util::Res {
// An empty location clears it; an unknown one leaves it as it was.
void LoadSprite(Image& image, std::string_view assetPath);
void LoadSprite(WorldText& sign, std::string_view assetPath);
// For components of other kinds: `setSpriteAction` gets the picture, or "" to clear it. Null for one that is gone.
void LoadSpriteForComponent(const Component* component, std::string_view assetPath,
                            const std::function<void(std::string_view sprite)>& setSpriteAction);
}  // namespace Util::Res
