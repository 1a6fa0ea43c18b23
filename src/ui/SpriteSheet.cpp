#include "ui/SpriteSheet.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <memory>

#include "base/Log.h"
#include "engine/Content.h"

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#include <stb/stb_image.h>

namespace fs = std::filesystem;

namespace {
struct Sheet {
  std::string folder;  // of the content it shows
  std::map<std::string, Sprite> files;
  std::string lastPrepared;  // by PackNext; they come in the order of their files
  std::map<std::string, Sprite*, std::less<>> names;
  PixelPages pages{4, 4};  // clean down to an eighth of an icon's size
};
Sheet sheet;

void Open(const std::string& folder) {
  sheet.folder = folder;
  sheet.names.clear();
  std::error_code missing;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder + "/icons", missing)) {
    if (entry.path().extension() != ".png") continue;
    Sprite& sprite = sheet.files[entry.path().string()];
    sprite.file = entry.path().string();
    sheet.names[entry.path().stem().string()] = &sprite;
  }
  std::ifstream borders(folder + "/icons/borders.txt");
  std::string name;
  for (float border; borders >> name >> border;)
    if (auto found = sheet.names.find(name); found != sheet.names.end()) found->second->border = border;
}

void Premultiply(uint8_t* pixels, int count) {
  for (uint8_t* p = pixels; p != pixels + count * 4; p += 4)
    for (int i = 0; i < 3; ++i) p[i] = (p[i] * p[3] + 127) / 255;
}

PackedSprite Read(const std::string& file) {
  int width = 0, height = 0;
  std::unique_ptr<uint8_t, void (*)(void*)> pixels(stbi_load(file.c_str(), &width, &height, nullptr, 4),
                                                   stbi_image_free);
  if (!pixels) {
    Log::Error("{}: {}", file, stbi_failure_reason());
    return {};
  }
  Premultiply(pixels.get(), width * height);
  return {sheet.pages.Add(width, height, pixels.get(), width * 4), {float(width), float(height)}};
}
}  // namespace

const Sprite* SpriteSheet::Find(std::string_view name) {
  if (sheet.folder != Content::Folder()) Open(Content::Folder());
  auto found = sheet.names.find(name);
  return found == sheet.names.end() ? nullptr : found->second;
}

const PackedSprite& SpriteSheet::Pack(const Sprite& sprite) {
  if (!sprite.packed) sprite.packed = Read(sprite.file);
  return *sprite.packed;
}

void SpriteSheet::PackNext() {
  constexpr int Icon = 256;  // pixels each way: larger ones fill whole screens and are rare
  for (auto next = sheet.files.upper_bound(sheet.lastPrepared); next != sheet.files.end(); ++next) {
    const auto& [file, sprite] = *next;
    sheet.lastPrepared = file;
    int width = 0, height = 0;
    if (sprite.packed || !stbi_info(file.c_str(), &width, &height, nullptr) || std::max(width, height) > Icon) continue;
    Pack(sprite);
    return;
  }
}

std::vector<PixelPage>& SpriteSheet::Pages() { return sheet.pages.All(); }
