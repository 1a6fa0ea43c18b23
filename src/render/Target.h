#pragma once
// A texture in GPU memory that can be drawn into.
#include <string>

class Target {
 public:
  // More than one sample smooths edges; Finish resolves the samples.
  Target(int width, int height, int samples = 1, bool hasDepth = true);
  ~Target();
  Target(const Target&) = delete;

  struct Frame {  // an OpenGL framebuffer; 0 is the window
    unsigned frame;
    int width, height;
  };
  Frame DrawFrame() const { return {drawFrame, width, height}; }
  void Finish() const;  // after drawing, before the texture is used
  unsigned Texture() const { return texture; }
  bool Save(const std::string& path) const;  // as a PNG file, transparent where nothing was drawn
  int Width() const { return width; }
  int Height() const { return height; }

 private:
  int width, height, samples;
  unsigned texture = 0, frame = 0;  // what is shown
  // What is drawn into. With one sample this is `frame`, and there is no colour buffer.
  unsigned drawFrame = 0, color = 0, depth = 0;
};

// Saves the window's picture as a PNG file. Call it before Present. Folders are created as needed.
bool SaveScreen(const std::string& path, int width, int height);
