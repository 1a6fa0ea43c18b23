#include "ui/SpriteSheet.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <memory>

#include "base/Log.h"
#include "base/Worker.h"
#include "engine/Content.h"

#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_PNG
#include <stb/stb_image.h>

namespace fs = std::filesystem;

namespace {
struct Sheet {
  std::string folder;  // of the content it shows
  std::map<std::string, Sprite> files;
  std::string lastPrepared;   // by PackNext, which goes through the files in order
  std::vector<Task<>> ahead;  // files that the worker thread is reading
  std::map<std::string, Sprite*, std::less<>> names;
  PixelPages pages{4, 4};  // bytes a pixel, gap in pixels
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

// Pixels each way. Larger pictures get a page of their own, to waste no space.
constexpr int LargestIcon = 256;

struct Pixels {
  int width = 0, height = 0;
  PixelMemory rows{nullptr, std::free};  // none when the file cannot be read
  bool IsIcon() const { return std::max(width, height) <= LargestIcon; }
};

Pixels Read(const std::string& file) {
  Pixels read;
  read.rows.reset(stbi_load(file.c_str(), &read.width, &read.height, nullptr, 4));
  if (read.rows) Premultiply(read.rows.get(), read.width * read.height);
  return read;
}

void Pack(const Sprite& sprite, Pixels read) {
  auto& [width, height, rows] = read;
  PackedSprite& packed = sprite.packed.emplace();
  if (!rows) return Log::Error("{} is not a readable picture", sprite.file);
  packed.size = {float(width), float(height)};
  static_cast<PagePlace&>(packed) = read.IsIcon() ? sheet.pages.Add(width, height, rows.get(), width * 4)
                                                  : sheet.pages.AddPage(width, height, std::move(rows));
}

Task<> PackAhead(const Sprite* sprite) {
  Pixels read = co_await OnWorker([file = sprite->file] { return Read(file); });
  if (!sprite->packed) Pack(*sprite, std::move(read));
}
}  // namespace

const Sprite* SpriteSheet::Find(std::string_view name) {
  if (sheet.folder != Content::Folder()) Open(Content::Folder());
  auto found = sheet.names.find(name);
  return found == sheet.names.end() ? nullptr : found->second;
}

const PackedSprite& SpriteSheet::Pack(const Sprite& sprite) {
  if (!sprite.packed) ::Pack(sprite, Read(sprite.file));
  return *sprite.packed;
}

// Few at a time: the save waits behind them on the worker.
void SpriteSheet::PackNext() {
  constexpr size_t AtOnce = 2;  // enough to load all before the island appears
  std::erase_if(sheet.ahead, [](const Task<>& reading) { return reading.IsDone(); });
  while (sheet.ahead.size() < AtOnce) {
    auto next = sheet.files.upper_bound(sheet.lastPrepared);
    while (next != sheet.files.end() && next->second.packed) ++next;
    if (next == sheet.files.end()) return;
    sheet.lastPrepared = next->first;
    sheet.ahead.push_back(PackAhead(&next->second));
  }
}

std::vector<PixelPage>& SpriteSheet::Pages() { return sheet.pages.All(); }
