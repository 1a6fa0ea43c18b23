#include "render/PageTextures.h"

#include "render/Gl.h"
#include "ui/SpriteSheet.h"
#include "ui/text/GlyphPages.h"

namespace {
struct Format {
  GLenum stored, given;
  int bytes;
};

GLuint NewTexture(const PixelPage& page, const Format& format) {
  GLuint texture = 0;
  Gl::GenTextures(1, &texture);
  Gl::BindTexture(GL_TEXTURE_2D, texture);
  Gl::TexStorage2D(GL_TEXTURE_2D, 1, format.stored, page.width, page.height);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_LINEAR);
  for (GLenum name : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_CLAMP_TO_EDGE);
  return texture;
}

void Copy(PixelPage& page, const Format& format) {
  int x = static_cast<int>(page.changed.x), y = static_cast<int>(page.changed.y);
  const uint8_t* first = page.pixels.get() + (y * page.width + x) * format.bytes;
  Gl::PixelStorei(GL_UNPACK_ROW_LENGTH, page.width);
  Gl::TexSubImage2D(GL_TEXTURE_2D, 0, x, y, static_cast<int>(page.changed.w), static_cast<int>(page.changed.h),
                    format.given, GL_UNSIGNED_BYTE, first);
  page.changed = {};
}

void UpdateAll(std::vector<PixelPage>& pages, std::vector<unsigned>& textures, const Format& format) {
  Gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
  for (size_t i = 0; i < pages.size(); i++) {
    if (i == textures.size()) {
      textures.push_back(NewTexture(pages[i], format));
      pages[i].changed = pages[i].Used();
    }
    if (pages[i].changed.w <= 0 || !pages[i].pixels) continue;
    Gl::BindTexture(GL_TEXTURE_2D, textures[i]);
    Copy(pages[i], format);
    if (pages[i].IsFull()) pages[i].pixels.reset();
  }
  Gl::PixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}
}  // namespace

PageTextures::~PageTextures() {
  for (auto* list : {&letters, &sprites}) Gl::DeleteTextures(static_cast<GLsizei>(list->size()), list->data());
}

void PageTextures::Update() {
  Gl::ActiveTexture(GL_TEXTURE0);
  UpdateAll(GlyphPages::Pages(), letters, {GL_R8, GL_RED, 1});
  UpdateAll(SpriteSheet::Pages(), sprites, {GL_RGBA8, GL_RGBA, 4});
}
