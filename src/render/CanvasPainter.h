#pragma once
// Draws a DrawList over the window's picture. One program knows boxes, letters and pictures alike, so that a whole
// screen is one draw call as long as it needs one page of each.
#include <functional>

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
  void DrawRun(size_t first, size_t end) const;
  PageTextures& pages;
  Shader shader;
  unsigned state = 0, buffer = 0;
};
