#include "game/common/Res.h"

#include <fmt/format.h>

#include "ui/Graphics.h"
#include "ui/WorldText.h"

namespace Util {
void Res::LoadSprite(Image& image, std::string_view assetPath) {
  LoadSpriteForComponent(&image, assetPath, [&](std::string_view sprite) { image.SetSprite(sprite); });
}
void Res::LoadSprite(WorldText& sign, std::string_view assetPath) {
  LoadSpriteForComponent(&sign, assetPath, [&](std::string_view sprite) {
    sign.text = sprite.empty() ? "" : fmt::format("<sprite name=\"{}\"/>", sprite);
  });
}
void Res::LoadSpriteForComponent(const Component* component, std::string_view assetPath,
                                 const std::function<void(std::string_view)>& setSpriteAction) {
  if (component && (assetPath.empty() || Image::HasSprite(assetPath))) setSpriteAction(assetPath);
}
}  // namespace Util
