#pragma once
// Rendering quality. Settings and developer pages write PictureQuality; the renderer follows it.
#include <string>

struct Quality {
  float scale = 1;        // of the picture's width and height; below 1 is coarser and faster, above 1 finer
  int samples = 4;        // that smooth each edge; 1 is fastest
  int shadowSize = 2048;  // texels of the shadow map's side
  bool hasOutlines = true;
  bool hasSoftShadows = true;    // four samples of the shadow map in place of one
  bool hasSmoothFigures = true;  // with more triangles, except in crowds
  int frameRate = 60;            // pictures a second at most
  bool operator==(const Quality&) const = default;

  // The level follows from the device and the player's setting: 0 for weak phones, 1, or 2 for the best.
  static Quality OfLevel(int level) {
    if (level <= 0)
      return {.scale = .75f, .samples = 1, .shadowSize = 1024, .hasSoftShadows = false, .hasSmoothFigures = false};
    if (level == 1) return {.samples = 2, .shadowSize = 1024, .hasSoftShadows = false};
    return {};
  }
};
inline Quality PictureQuality;

// The driver's name for the graphics card; empty without a visible window.
inline std::string GraphicsName;
