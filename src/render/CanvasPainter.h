#pragma once
// Draws a DrawList over the window's picture: neighbours of one kind in one call.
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
  // `texture` gives the renderer's pictures by their numbers; 0 for one that does not exist, whose items are left out.
  void Draw(const DrawList& list, int width, int height, const std::function<unsigned(int)>& texture);

 private:
  // Each kind of item has its shader, and so has the inside of a large box, which is most of a window.
  static constexpr int Face = DrawItem::Texture + 1, KindCount = Face + 1;
  struct Run {  // items that one call draws
    int kind;
    bool isMasked;
    uint8_t page;
    size_t first;
    bool Continues(const Run& next) const {
      return kind == next.kind && isMasked == next.isMasked && page == next.page;
    }
  };
  void Add(const DrawItem& item, float px);
  void DrawRun(size_t first, size_t end) const;
  PageTextures& pages;
  std::unique_ptr<Shader> shaders[KindCount][2];  // the second one also knows masks
  unsigned state = 0, buffer = 0;
  std::vector<DrawItem> items;
  std::vector<Run> runs;
};
