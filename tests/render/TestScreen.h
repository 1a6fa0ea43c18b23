#pragma once
// One hidden screen for all rendering tests. It is never closed: a driver that is unloaded leaves memory behind,
// which leak checks report.
#include "base/Math.h"
#include "render/Gl.h"
#include "render/Screen.h"

struct TestScreen {
  static constexpr int Width = 320, Height = 180;
  static Screen& Open() {
    static auto* screen = new Screen({.width = Width, .height = Height, .isHidden = true, .waitsForDisplay = false});
    return *screen;
  }
  // The colour at a pixel, counted from the upper left corner.
  static Color At(int x, int y) {
    uint8_t rgba[4] = {};
    Gl::ReadPixels(x, Height - 1 - y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, rgba);
    return {static_cast<float>(rgba[0]) / 255, static_cast<float>(rgba[1]) / 255, static_cast<float>(rgba[2]) / 255};
  }
};
