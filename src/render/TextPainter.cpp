#include "render/TextPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

#include "engine/Layer.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "render/Gl.h"
#include "ui/WorldText.h"
#include "ui/text/GlyphPages.h"

namespace {
const char* TextFragmentSource = R"(
in vec2 at;
in vec4 paint;
uniform sampler2D page;
uniform float isSprite;
out vec4 result;
void main() {
  vec4 texel = texture(page, at);
  vec4 letter = vec4(paint.rgb, 1) * (paint.a * texel.r);
  result = mix(letter, texel * paint.a, isSprite);
})";
}  // namespace

TextPainter::TextPainter(PageTextures& pages) : pages(pages), shader(FlatVertexSource, TextFragmentSource) {
  Gl::GenVertexArrays(1, &state);
  Gl::BindVertexArray(state);
  Gl::GenBuffers(1, &buffer);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::Attribute(0, 2, sizeof(Corner), offsetof(Corner, position));
  Gl::Attribute(1, 2, sizeof(Corner), offsetof(Corner, uv));
  Gl::Attribute(2, 4, sizeof(Corner), offsetof(Corner, color));
}

TextPainter::~TextPainter() {
  Gl::DeleteVertexArrays(1, &state);
  Gl::DeleteBuffers(1, &buffer);
}

void TextPainter::Draw(const Camera& camera, int height) {
  texts.clear();
  corners.clear();
  runs.clear();
  // Drivers finish compiling a shader when it first draws: let that happen with the scene, not at the first hit.
  if (!std::exchange(hasDrawn, true)) {
    corners.resize(3);
    runs.push_back({0, GlyphPages::Solid().page, false});
  }
  for (Component* c : World::Running<WorldText>())
    if (MaskOf(c->GetNode().layer) & camera.layers) texts.push_back(static_cast<WorldText*>(c));
  std::ranges::sort(texts, {}, [](const WorldText* text) { return std::pair(text->isAbove, text->InstanceId()); });
  for (WorldText* text : texts) Add(*text, camera, static_cast<float>(height) / Camera::Screen.y);
  if (!corners.empty()) Flush();
}

void TextPainter::Add(WorldText& text, const Camera& camera, float pixelsPerUnit) {
  Vec3 point = camera.ToScreen(text.GetNode().WorldPosition() + text.offset);
  float alpha = text.alpha;
  if (text.reach > 0) {
    Vec2 away = Vec2{point.x, point.y} - Camera::Screen / 2;
    alpha *= std::clamp((text.reach - std::hypot(away.x * .6f, away.y)) / 60, 0.f, 1.f);
  }
  if (point.z < camera.near || alpha <= 0) return;
  const std::vector<PlacedGlyph>& glyphs = text.Glyphs(pixelsPerUnit);
  const Vec2 middle{point.x, point.y}, half = text.Measured() / 2;
  const float angle = text.turn * DegreesToRadians;
  const Vec2 across = Vec2{std::cos(angle), std::sin(angle)} * text.scale, down{-across.y, across.x};
  for (const PlacedGlyph& g : glyphs) {
    if (runs.empty() || runs.back().page != g.page || runs.back().isSprite != g.isSprite)
      runs.push_back({corners.size(), g.page, g.isSprite});
    Color color = g.color * Color{1, 1, 1, alpha};
    for (Vec2 part : {Vec2{0, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}}) {
      const Vec2 at = Vec2{g.box.x, g.box.y} + part * Vec2{g.box.w, g.box.h} - half;
      corners.push_back(
          {middle + across * at.x + down * at.y, Vec2{g.uv.x, g.uv.y} + part * Vec2{g.uv.w, g.uv.h}, color});
    }
  }
}

void TextPainter::Flush() {
  pages.Update();
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)), corners.data(),
                 GL_STREAM_DRAW);
  Gl::Disable(GL_DEPTH_TEST);
  Gl::Disable(GL_CULL_FACE);
  Gl::Enable(GL_BLEND);
  Gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  shader.Use();
  shader.Set("page", 0);
  shader.Set("screen", Camera::Screen);
  for (size_t i = 0; i < runs.size(); i++) {
    const Run& run = runs[i];
    size_t end = i + 1 < runs.size() ? runs[i + 1].first : corners.size();
    Gl::BindTexture(GL_TEXTURE_2D, run.isSprite ? pages.Sprites(run.page) : pages.Letters(run.page));
    shader.Set("isSprite", run.isSprite ? 1.f : 0.f);
    Gl::DrawArrays(GL_TRIANGLES, static_cast<GLint>(run.first), static_cast<GLsizei>(end - run.first));
  }
  Gl::Disable(GL_BLEND);
  Gl::Enable(GL_CULL_FACE);
}
