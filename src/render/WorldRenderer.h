#pragma once
// Draws the world as its cameras see it. It reads nodes and components and never changes them: without it the game runs
// the same. Needs a current graphics context, which Screen creates.
#include <map>
#include <memory>

#include "engine/visual/Quality.h"
#include "render/MeshPainter.h"
#include "render/ShapePainter.h"
#include "render/Target.h"
#include "render/TextPainter.h"

class WorldRenderer {
 public:
  explicit WorldRenderer(PageTextures& pages, const Quality& quality = PictureQuality);
  ~WorldRenderer();

  const Quality& UsedQuality() const { return quality; }

  // Draws the main camera into the window, unless `isHidden`, and the other cameras into their textures.
  void Draw(int width, int height, bool isHidden = false);
  void DrawScreenEffects(int width, int height);  // above the canvas: draw that first
  // Draws one camera once into the texture `number`.
  void DrawPicture(const Camera& camera, int number, int width, int height);
  // The texture that a RawImage of that number shows; 0 before it is drawn.
  unsigned Texture(int number) const;
  bool Save(int number, const std::string& path) const;

 private:
  void Render(const Camera& camera, Target::Frame to);
  void DrawBlurred(const Camera& camera, int width, int height);
  void DarkenCorners(float darkness);
  static void ClearScreen(int width, int height);
  void PostProcess(const Target& source, float cornerDarkness, float saturation);
  void Copy(unsigned texture, const Target& to, Vec2 step);
  static Target& Sized(std::unique_ptr<Target>& target, int width, int height, int samples);

  Quality quality;
  MeshPainter meshes;
  ShapePainter shapes;
  TextPainter texts;
  Shader postProcess, darken, blur;
  std::map<int, std::unique_ptr<Target>> pictures;  // by texture number
  std::unique_ptr<Target> whole, smaller[3];        // the frame before colour correction; steps of the blur
  unsigned shadowMap = 0, shadowFrame = 0, emptyState = 0;
};
