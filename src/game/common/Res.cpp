#include "game/common/Res.h"

#include <fmt/format.h>

#include "ui/Graphics.h"
#include "ui/WorldText.h"

namespace Util {
void Res::LoadSprite(Image& image, std::string_view assetPath) {
  if (assetPath.empty() || Image::HasSprite(assetPath)) image.SetSprite(assetPath);
}
void Res::LoadSprite(WorldText& sign, std::string_view assetPath) {
  if (assetPath.empty()) sign.text.clear();
  if (Image::HasSprite(assetPath)) sign.text = fmt::format("<sprite name=\"{}\"/>", assetPath);
}
}  // namespace Util
