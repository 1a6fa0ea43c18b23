#pragma once
// Draws the texts of the world over it: adjacent letters of one page in one call.
#include <vector>

#include "render/PageTextures.h"
#include "render/Shader.h"

class Camera;
class WorldText;

class TextPainter {
 public:
  explicit TextPainter(PageTextures& pages);
  ~TextPainter();
  void Draw(const Camera& camera, int height);  // of the picture, in pixels

 private:
  struct Corner {
    Vec2 position, uv;
    Color color;
  };
  struct Run {  // consecutive corners of one page
    size_t first;
    uint8_t page;
    bool isSprite;
  };
  void Add(WorldText& text, const Camera& camera, float pixelsPerUnit);
  void Flush();

  PageTextures& pages;
  Shader shader;
  unsigned state = 0, buffer = 0;
  bool hasDrawn = false;
  std::vector<WorldText*> texts;
  std::vector<Corner> corners;
  std::vector<Run> runs;
};
