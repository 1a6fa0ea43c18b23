#include "render/WorldRenderer.h"

#include <utility>

#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Daylight.h"
#include "render/Gl.h"

namespace {
// One triangle that covers the picture.
const char* WholePicture = R"(
out vec2 uv;
void main() {
  uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
  gl_Position = vec4(uv * 2. - 1., 0, 1);
})";

const char* PostProcessSource = R"(
in vec2 uv;
uniform sampler2D picture;
uniform float corners, saturation;
out vec4 result;
void main() {
  vec3 c = texture(picture, uv).rgb;
  vec2 u = uv * 2. - 1.;
  // What glows like embers keeps its colour in a grey world: the eyes and the health of the Drowse.
  float ember = smoothstep(.45, .65, c.r - max(c.g, c.b));
  c = mix(vec3(dot(c, vec3(.3, .59, .11))), c, max(saturation, ember)) * (1. - corners * dot(u, u) * .5);
  result = vec4(c, 1);
})";

const char* CornersSource = R"(
in vec2 uv;
uniform float corners;
out vec4 result;
void main() {
  vec2 u = uv * 2. - 1.;
  result = vec4(1. - corners * dot(u, u) * .5);
})";

const char* BlurSource = R"(
in vec2 uv;
uniform sampler2D picture;
uniform vec2 step_;
out vec4 result;
void main() {
  vec4 sum = texture(picture, uv) * .28;
  sum += (texture(picture, uv + step_ * 1.4) + texture(picture, uv - step_ * 1.4)) * .24;
  sum += (texture(picture, uv + step_ * 3.3) + texture(picture, uv - step_ * 3.3)) * .12;
  result = vec4(sum.rgb, 1);
})";

const Daylight& CurrentLight() {
  static const Daylight noon;
  const auto& running = World::Running<Daylight>();
  return running.empty() ? noon : static_cast<const Daylight&>(*running.front());
}

// For the map seen from above: colours are drawn unlit.
const Daylight& FlatLight() {
  static const Daylight flat = [] {
    Daylight d;
    d.sun = d.rim = {};
    d.sky = d.bounce = {1, 1, 1};
    d.fogDensity = d.cornerDarkness = 0;
    return d;
  }();
  return flat;
}

// The place on the ground that the camera looks at.
Vec3 MiddleOf(const Camera& camera, const Daylight& light) {
  const Vec3 eye = camera.GetNode().WorldPosition(), forward = camera.GetNode().Forward();
  return eye + forward * (forward.y < -.1f ? -eye.y / forward.y : light.shadowWidth / 2);
}

// A square of ground seen from the sun. It moves in whole texels, so that shadow edges do
// not flicker while the camera moves.
Projection SunView(Vec3 middle, const Daylight& light, int shadowSize) {
  Quat turn = Quat::LookRotation(-light.towardsSun.Normalized());
  float texel = light.shadowWidth / static_cast<float>(shadowSize);
  Vec3 seen = turn.Inverse() * middle;
  seen.x = std::round(seen.x / texel) * texel;
  seen.y = std::round(seen.y / texel) * texel;
  return Projection::Parallel(Matrix::Compose(turn * (seen - Vec3{0, 0, 90}), turn, {1, 1, 1}), light.shadowWidth / 2,
                              1, 1, 200);
}
}  // namespace

WorldRenderer::WorldRenderer(PageTextures& pages, const Quality& quality)
    : quality(quality),
      meshes(quality),
      texts(pages),
      postProcess(WholePicture, PostProcessSource),
      darken(WholePicture, CornersSource),
      blur(WholePicture, BlurSource) {
  Gl::GenTextures(1, &shadowMap);
  Gl::BindTexture(GL_TEXTURE_2D, shadowMap);
  Gl::TexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, quality.shadowSize, quality.shadowSize);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_LINEAR);
  for (GLenum name : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_CLAMP_TO_EDGE);
  Gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  Gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  Gl::GenFramebuffers(1, &shadowFrame);
  Gl::BindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
  Gl::FramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowMap, 0);
  const GLenum none = GL_NONE;
  Gl::DrawBuffers(1, &none);
  Gl::GenVertexArrays(1, &emptyState);
  Animator::hasRenderer = true;
}

WorldRenderer::~WorldRenderer() {
  Animator::hasRenderer = false;
  Gl::DeleteTextures(1, &shadowMap);
  Gl::DeleteFramebuffers(1, &shadowFrame);
  Gl::DeleteVertexArrays(1, &emptyState);
}

Target& WorldRenderer::Sized(std::unique_ptr<Target>& target, int width, int height, int samples) {
  width = std::max(1, width);
  height = std::max(1, height);  // the window may be resized to nothing
  if (!target || target->Width() != width || target->Height() != height)
    target = std::make_unique<Target>(width, height, samples);
  return *target;
}

unsigned WorldRenderer::Texture(int number) const {
  auto found = pictures.find(number);
  return found == pictures.end() ? 0 : found->second->Texture();
}

bool WorldRenderer::Save(int number, const std::string& path) const {
  auto found = pictures.find(number);
  return found != pictures.end() && found->second->Save(path);
}

void WorldRenderer::Draw(int width, int height, bool isHidden) {
  for (Component* c : World::Running<Camera>())
    if (const auto& camera = static_cast<const Camera&>(*c); camera.texture >= 0)
      DrawPicture(camera, camera.texture, camera.pixels, camera.pixels);
  const Camera* main = Camera::Main();
  if (!main) return ClearScreen(width, height);
  if (std::exchange(Camera::wantsBlurred, false)) DrawBlurred(*main, width, height);
  if (isHidden) return;
  if (quality.scale == 1 && quality.samples <= 1 && main->saturation >= 1) {
    Render(*main, {0, width, height});
    DarkenCorners(CurrentLight().cornerDarkness);
    return texts.Draw(*main, height);
  }
  auto scaled = [&](int size) { return std::max(1, static_cast<int>(static_cast<float>(size) * quality.scale)); };
  Target& target = Sized(whole, scaled(width), scaled(height), quality.samples);
  Render(*main, target.DrawFrame());
  target.Finish();
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  PostProcess(target, CurrentLight().cornerDarkness, main->saturation);
  texts.Draw(*main, height);
}

void WorldRenderer::ClearScreen(int width, int height) {
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  Gl::ClearColor(.17f, .1f, .22f, 1);
  Gl::Clear(GL_COLOR_BUFFER_BIT);
}

// The eye looks straight at the canvas, on which a layout unit is a metre.
void WorldRenderer::DrawScreenEffects(int width, int height) {
  Vec2 size = Camera::Screen;
  Vec3 eye{size.x / 2, -size.y / 2, -5000};
  Projection view = Projection::Parallel(Matrix::Compose(eye, {}, {1, 1, 1}), size.y / 2, size.x / size.y, 1, 10000);
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  Gl::Disable(GL_DEPTH_TEST);
  shapes.Draw(view, eye, {}, MaskOf(static_cast<int>(Layer::ui)));
}

void WorldRenderer::DrawPicture(const Camera& camera, int number, int width, int height) {
  constexpr int Samples = 4;  // jagged edges would show on the transparent background
  Target& picture = Sized(pictures[number], width, height, Samples);
  Render(camera, picture.DrawFrame());
  picture.Finish();
}

void WorldRenderer::Render(const Camera& camera, Target::Frame to) {
  bool isMap = camera.halfHeight > 0;
  const Daylight& light = isMap ? FlatLight() : CurrentLight();
  Projection view = camera.View(static_cast<float>(to.width) / static_cast<float>(to.height));
  Vec3 middle = MiddleOf(camera, light);
  Projection sunView = SunView(middle, light, quality.shadowSize);
  Vec3 eye = camera.GetNode().WorldPosition();
  meshes.Gather(view, eye, sunView, camera.layers);
  Gl::Enable(GL_DEPTH_TEST);
  Gl::Enable(GL_CULL_FACE);
  Gl::Disable(GL_BLEND);
  if (!isMap) {
    Gl::BindFramebuffer(GL_FRAMEBUFFER, shadowFrame);
    Gl::Viewport(0, 0, quality.shadowSize, quality.shadowSize);
    Gl::Clear(GL_DEPTH_BUFFER_BIT);
    // Its outermost texels stay empty: they repeat outside the map, where all is lit.
    Gl::Enable(GL_SCISSOR_TEST);
    Gl::Scissor(1, 1, quality.shadowSize - 2, quality.shadowSize - 2);
    meshes.DrawShadows(sunView);
    Gl::Disable(GL_SCISSOR_TEST);
  }
  meshes.DrawGroundLight(middle, light.shadowWidth, isMap);
  Gl::BindFramebuffer(GL_FRAMEBUFFER, to.frame);
  Gl::Viewport(0, 0, to.width, to.height);
  if (camera.texture >= 0 && !isMap)
    Gl::ClearColor(0, 0, 0, 0);
  else
    Gl::ClearColor(light.fog.r, light.fog.g, light.fog.b, 1);
  Gl::Clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  meshes.Draw({light, view, sunView, eye, shadowMap}, quality.hasOutlines && !isMap);
  shapes.Draw(view, eye, camera.GetNode().WorldRotation(), camera.layers);
}

void WorldRenderer::DarkenCorners(float darkness) {
  Gl::Disable(GL_DEPTH_TEST);
  Gl::Enable(GL_BLEND);
  Gl::BlendFunc(GL_ZERO, GL_SRC_COLOR);
  Gl::BindVertexArray(emptyState);
  darken.Use();
  darken.Set("corners", darkness);
  Gl::DrawArrays(GL_TRIANGLES, 0, 3);
  Gl::Disable(GL_BLEND);
}

void WorldRenderer::PostProcess(const Target& source, float cornerDarkness, float saturation) {
  Gl::Disable(GL_DEPTH_TEST);
  Gl::ActiveTexture(GL_TEXTURE0);
  Gl::BindTexture(GL_TEXTURE_2D, source.Texture());
  Gl::BindVertexArray(emptyState);
  postProcess.Use();
  postProcess.Set("picture", 0);
  postProcess.Set("corners", cornerDarkness);
  postProcess.Set("saturation", saturation);
  Gl::DrawArrays(GL_TRIANGLES, 0, 3);
}

void WorldRenderer::Copy(unsigned texture, const Target& to, Vec2 step) {
  Gl::BindFramebuffer(GL_FRAMEBUFFER, to.DrawFrame().frame);
  Gl::Viewport(0, 0, to.Width(), to.Height());
  Gl::Disable(GL_DEPTH_TEST);
  Gl::BindTexture(GL_TEXTURE_2D, texture);
  Gl::BindVertexArray(emptyState);
  blur.Use();
  blur.Set("picture", 0);
  blur.Set("step_", step);
  Gl::DrawArrays(GL_TRIANGLES, 0, 3);
}

// Rendered small, halved twice and blurred in both directions: a wide blur on a 64th of the pixels.
void WorldRenderer::DrawBlurred(const Camera& camera, int width, int height) {
  const Target &half = Sized(smaller[0], width / 2, height / 2, 1),
               &quarter = Sized(smaller[1], width / 4, height / 4, 1),
               &once = Sized(smaller[2], width / 8, height / 8, 1),
               &twice = Sized(pictures[Camera::BlurredWorld], width / 8, height / 8, 1);
  Render(camera, half.DrawFrame());
  Vec2 texel{8.f / static_cast<float>(width), 8.f / static_cast<float>(height)};
  Copy(half.Texture(), quarter, texel / 8);
  Copy(quarter.Texture(), twice, texel / 4);
  Copy(twice.Texture(), once, {texel.x * 1.5f, 0});
  Copy(once.Texture(), twice, {0, texel.y * 1.5f});
}
