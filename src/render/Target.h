#pragma once
// A picture in graphics memory that can be drawn into and then shown.
#include <string>

#include "base/Math.h"

class Target {
 public:
  // More than one sample smooths edges; the samples are joined by Finish.
  Target(int width, int height, int samples = 1, bool hasDepth = true);
  ~Target();
  Target(const Target&) = delete;

  struct Frame {  // what the card draws into; 0 is the window
    unsigned frame;
    int width, height;
  };
  Frame DrawFrame() const { return {drawFrame, width, height}; }
  void Finish() const;  // after drawing, before the texture is used
  unsigned Texture() const { return texture; }
  bool Save(const std::string& path) const;  // as a PNG file whose ground is clear where nothing was drawn
  int Width() const { return width; }
  int Height() const { return height; }

 private:
  int width, height, samples;
  unsigned texture = 0, frame = 0;  // what is shown
  // What is drawn into. With one sample that is the same frame, and there is no colour buffer.
  unsigned drawFrame = 0, color = 0, depth = 0;
};

// The window's picture as a PNG file, to be called before it is presented. Folders are made as needed.
bool SaveScreen(const std::string& path, int width, int height);
