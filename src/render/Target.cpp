#include "render/Target.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

#include <filesystem>
#include <stdexcept>
#include <vector>

#include "base/Log.h"
#include "render/Gl.h"

namespace {
GLuint RenderBuffer(GLenum format, int width, int height, int samples) {
  GLuint buffer = 0;
  Gl::GenRenderbuffers(1, &buffer);
  Gl::BindRenderbuffer(GL_RENDERBUFFER, buffer);
  Gl::RenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, width, height);
  return buffer;
}
GLuint FrameBuffer() {
  GLuint frame = 0;
  Gl::GenFramebuffers(1, &frame);
  Gl::BindFramebuffer(GL_FRAMEBUFFER, frame);
  return frame;
}
int SupportedSamples(int wanted) {
  GLint most = 1;
  Gl::GetIntegerv(GL_MAX_SAMPLES, &most);
  return std::clamp(wanted, 1, std::max(1, most));
}
}  // namespace

Target::Target(int width, int height, int samples, bool hasDepth)
    : width(width), height(height), samples(SupportedSamples(samples)) {
  Gl::GenTextures(1, &texture);
  Gl::BindTexture(GL_TEXTURE_2D, texture);
  Gl::TexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_LINEAR);
  for (GLenum name : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_CLAMP_TO_EDGE);
  frame = FrameBuffer();
  Gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  drawFrame = frame;
  if (this->samples > 1) {
    drawFrame = FrameBuffer();
    color = RenderBuffer(GL_RGBA8, width, height, this->samples);
    Gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  }
  if (hasDepth) {
    depth = RenderBuffer(GL_DEPTH_COMPONENT24, width, height, this->samples);
    Gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
  }
  if (Gl::CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("The graphics driver cannot render to a texture");
}

Target::~Target() {
  if (drawFrame != frame) Gl::DeleteFramebuffers(1, &drawFrame);
  Gl::DeleteFramebuffers(1, &frame);
  Gl::DeleteTextures(1, &texture);
  for (GLuint buffer : {color, depth})
    if (buffer) Gl::DeleteRenderbuffers(1, &buffer);
}

void Target::Finish() const {
  if (drawFrame == frame) return;
  Gl::BindFramebuffer(GL_READ_FRAMEBUFFER, drawFrame);
  Gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  Gl::BlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

namespace {
std::vector<uint8_t> Pixels(GLuint frame, int width, int height) {
  std::vector<uint8_t> pixels(static_cast<size_t>(width * height) * 4);
  Gl::BindFramebuffer(GL_FRAMEBUFFER, frame);
  Gl::PixelStorei(GL_PACK_ALIGNMENT, 1);
  Gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

bool Write(const std::string& path, const std::vector<uint8_t>& pixels, int width, int height) {
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  stbi_flip_vertically_on_write(1);
  bool isSaved = stbi_write_png(path.c_str(), width, height, 4, pixels.data(), width * 4) != 0;
  if (!isSaved) Log::Error("Cannot write the picture {}", path);
  return isSaved;
}
}  // namespace

bool SaveScreen(const std::string& path, int width, int height) {
  std::vector<uint8_t> pixels = Pixels(0, width, height);
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;  // the window's alpha has no meaning
  return Write(path, pixels, width, height);
}

// The texture has premultiplied alpha, PNG files do not.
bool Target::Save(const std::string& path) const {
  std::vector<uint8_t> pixels = Pixels(frame, width, height);
  for (size_t i = 0; i < pixels.size(); i += 4)
    for (size_t part = i; part < i + 3 && pixels[i + 3]; part++)
      pixels[part] = static_cast<uint8_t>(std::min(255, pixels[part] * 255 / pixels[i + 3]));
  return Write(path, pixels, width, height);
}
