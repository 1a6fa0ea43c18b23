#pragma once
// How much work goes into a picture. Settings and developer pages write PictureQuality; whoever draws follows it.
#include <string>

struct Quality {
  float scale = 1;        // of the picture's width and height; below 1 is coarser and faster, 2 is for shots
  int samples = 4;        // that smooth each edge; 1 is fastest
  int shadowSize = 2048;  // texels of the shadow map's side
  bool hasOutlines = true;
  bool hasSoftShadows = true;  // four looks at the shadow map in place of one
  int frameRate = 60;          // pictures a second at most
  bool operator==(const Quality&) const = default;

  // The player's setting: 0 for weak phones, 1, or 2 for the best.
  static Quality OfLevel(int level) {
    if (level <= 0) return {.scale = .75f, .samples = 1, .shadowSize = 1024, .hasSoftShadows = false};
    if (level == 1) return {.samples = 2, .shadowSize = 1024, .hasSoftShadows = false};
    return {};
  }
};
inline Quality PictureQuality;

// What draws, by the name that its driver gives; empty when nobody looks.
inline std::string GraphicsName;
