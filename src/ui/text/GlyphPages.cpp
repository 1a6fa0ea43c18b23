#include "ui/text/GlyphPages.h"

#include <ft2build.h>

#include <optional>
#include <unordered_map>

#include FT_GLYPH_H
#include FT_STROKER_H

namespace {
constexpr size_t MostPages = 6;  // 4 MB each; a language in all sizes and outlines of the game needs two to three

struct Store {
  // One clear pixel around each letter is part of its picture, so that its edge stays soft wherever it lands.
  PixelPages pages{1, 1};
  std::unordered_map<uint64_t, GlyphPicture> pictures;
  std::optional<PagePlace> solid;
  int edition = 1;
};
Store store;

FT_F26Dot6 To26Dot6(float pixels) { return FT_F26Dot6(std::lround(pixels * 64)); }

// Replaces the letter by its shape grown by the radius.
void Grow(FT_Glyph& glyph, float radius) {
  FT_Stroker stroker = nullptr;
  if (FT_Stroker_New(glyph->library, &stroker)) return;
  FT_Stroker_Set(stroker, To26Dot6(radius), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  FT_Stroker_Done(stroker);
}

GlyphPicture Pack(const FT_BitmapGlyphRec_& glyph) {
  const FT_Bitmap& bitmap = glyph.bitmap;
  int width = int(bitmap.width), height = int(bitmap.rows);
  if (width == 0 || height == 0) return {};
  GlyphPicture picture{store.pages.Add(width, height, bitmap.buffer, bitmap.pitch),
                       Rect{float(glyph.left), -float(glyph.top), float(width), float(height)}.Grown(1)};
  if (picture.uv.w > 0) picture.uv = picture.uv.Grown(1.f / PixelPage::Size);
  return picture;
}

GlyphPicture Draw(FontGlyph letter, float pixels, float outline) {
  FT_Face face = Fonts::Face(letter.face);
  FT_Glyph glyph = nullptr;
  if (!face || FT_Set_Char_Size(face, 0, To26Dot6(pixels), 72, 72) ||
      FT_Load_Glyph(face, letter.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &glyph))
    return {};
  if (outline > 0) Grow(glyph, outline);
  GlyphPicture picture;
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true))
    picture = Pack(*reinterpret_cast<FT_BitmapGlyph>(glyph));
  FT_Done_Glyph(glyph);
  return picture;
}
}  // namespace

const GlyphPicture& GlyphPages::Find(FontGlyph glyph, float pixels, float outline) {
  pixels = std::clamp(pixels, 1.f, 512.f);
  uint64_t key = uint64_t(To26Dot6(outline)) << 40 | uint64_t(To26Dot6(pixels)) << 20 | glyph.face << 16 | glyph.index;
  auto found = store.pictures.find(key);
  if (found == store.pictures.end()) found = store.pictures.emplace(key, Draw(glyph, pixels, outline)).first;
  return found->second;
}

PagePlace GlyphPages::Solid() {
  if (!store.solid) {
    constexpr uint8_t Covered[16] = {255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255};
    store.solid = store.pages.Add(4, 4, Covered, 4);
    store.solid->uv = store.solid->uv.Grown(-1.f / PixelPage::Size);  // stays covered when it is filtered
  }
  return *store.solid;
}

std::vector<PixelPage>& GlyphPages::Pages() { return store.pages.All(); }

void GlyphPages::BeginFrame() {
  if (store.pages.All().size() <= MostPages) return;
  store.pages.Clear();
  store.pictures.clear();
  store.solid.reset();
  ++store.edition;
}
int GlyphPages::Edition() { return store.edition; }
