#pragma once
// Draws a DrawList over the frame: adjacent items of one kind in one call.
#include <functional>
#include <memory>
#include <vector>

#include "render/PageTextures.h"
#include "render/Shader.h"
#include "ui/DrawList.h"

class CanvasPainter {
 public:
  explicit CanvasPainter(PageTextures& pages);
  ~CanvasPainter();
  // The OpenGL texture of a DrawItem::Texture by its number; items are skipped when it is 0.
  using RendererPicture = std::function<unsigned(int)>;
  void Draw(const DrawList& list, int width, int height, const RendererPicture& pictureOf);

 private:
  // Each kind of item has a shader, and so has the face of a large box, which is most of a window.
  static constexpr int Face = DrawItem::Texture + 1, KindCount = Face + 1;
  struct Run {  // items that one call draws
    int kind;
    bool isMasked;
    uint8_t page;
    size_t first, count = 0;
    bool Continues(const Run& next) const {
      return kind == next.kind && isMasked == next.isMasked && page == next.page;
    }
  };
  void Add(const DrawItem& item, float px);
  void Upload() const;
  unsigned TextureOf(const Run& run, const RendererPicture& pictureOf) const;
  void DrawRun(const Run& run) const;
  PageTextures& pages;
  std::unique_ptr<Shader> shaders[KindCount][2];  // the second one supports masks
  unsigned state = 0, buffer = 0;
  std::vector<DrawItem> items;
  std::vector<Run> runs;
};
