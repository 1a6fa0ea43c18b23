#include "render/CanvasPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <iterator>

#include "render/Gl.h"

namespace {
// Software renderers run both sides of each `if` for every pixel. So each kind of item has a shader of its own, and
// only MASKED ones test masks per pixel: the vertex shader clips all others.
const char* CanvasVertexSource = R"(
layout(location = 0) in vec3 what;        // kind, page, is it a ring
layout(location = 1) in vec4 centerRight;
layout(location = 2) in vec4 downSize;
layout(location = 3) in vec4 uv;
layout(location = 4) in vec4 clip;
layout(location = 5) in vec4 rounded;     // not `round`: some drivers refuse the names of built-in functions
layout(location = 6) in vec4 more;        // radius of rounded, alpha, fill, turn of rounded
layout(location = 7) in vec4 edges;       // radius, line, lip, gloss
layout(location = 8) in vec2 shadow;      // drop, soft
layout(location = 9) in vec4 top;
layout(location = 10) in vec4 bottom;
layout(location = 11) in vec4 lineColor;
layout(location = 12) in vec4 lipColor;
layout(location = 13) in vec4 glossColor;
layout(location = 14) in vec4 dropColor;
layout(location = 15) in vec2 fade;
uniform vec2 screen;
uniform float px;
out vec2 p, at, spot;
out vec4 paint;
flat out vec2 size, shadow_, fade_;
flat out vec3 what_;
flat out vec4 more_, clip_, round_, edges_, top_, bottom_, lineColor_, lipColor_, glossColor_, dropColor_;
void main() {
  what_ = what, more_ = more, clip_ = clip, round_ = rounded, edges_ = edges, shadow_ = shadow, fade_ = fade, size = downSize.zw;
  top_ = top, bottom_ = bottom, lineColor_ = lineColor, lipColor_ = lipColor, glossColor_ = glossColor, dropColor_ = dropColor;
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1., extent = max(size * .5, vec2(1e-4));
#ifdef BOX
  corner *= 1. + (shadow.x + shadow.y + px) / extent;  // boxes throw shadows outside their rectangle
#endif
#ifdef MASKED
  spot = centerRight.xy + centerRight.zw * corner.x + downSize.xy * corner.y;
#else
  vec2 stretch = vec2(centerRight.z, downSize.y);
  spot = clamp(centerRight.xy + stretch * corner, clip.xy, clip.xy + clip.zw);
  corner = (spot - centerRight.xy) / stretch;
#endif
  p = corner * extent;
  at = uv.xy + uv.zw * (corner * .5 + .5);
#ifdef FACE
  paint = mix(top, bottom, clamp(p.y / max(size.y - 2. * edges.y, 1.) + .5, 0., 1.));
#else
  paint = top;
#endif
  paint.a *= more.y;
  paint.rgb *= paint.a;
#ifdef TEXTURE
  at.y = 1. - at.y;  // the renderer's own pictures begin with their lowest row
#endif
  gl_Position = vec4(spot.x / screen.x * 2. - 1., 1. - spot.y / screen.y * 2., 0, 1);
})";

// p is measured from the middle of the item, y down; px is the size of a pixel in layout units. Colours come out
// premultiplied.
const char* CanvasFragmentSource = R"(
in vec2 p, at, spot;
in vec4 paint;
flat in vec2 size, shadow_, fade_;
flat in vec3 what_;
flat in vec4 more_, clip_, round_, edges_, top_, bottom_, lineColor_, lipColor_, glossColor_, dropColor_;
uniform sampler2D page;
uniform float px;
out vec4 o;
float Distance(vec2 q, vec2 s, float r) {
  q = abs(q) - s * .5 + r;
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - r;
}
float Cover(float d, float w) { return clamp(.5 - d / w, 0., 1.); }
void Put(vec4 c, float k) { c.a *= k; o = vec4(c.rgb * c.a, c.a) + o * (1. - c.a); }
void Box() {
  float r = edges_.x, line = edges_.y, lip = edges_.z, gloss = edges_.w, drop = shadow_.x, soft = shadow_.y;
  vec2 s = size - 2. * line;
  float ri = max(r - line, 0.);
  float inside = Cover(Distance(p, s, ri), px), face = inside * Cover(Distance(p + vec2(0, lip), s, ri), px);
  if (drop > 0. || soft > 0.) Put(dropColor_, Cover(Distance(p - vec2(0, drop), size, r), max(px, soft)));
  if (line > 0.) Put(lineColor_, Cover(Distance(p, size, r), px));
  if (lip > 0.) Put(lipColor_, inside);
  Put(mix(top_, bottom_, clamp(p.y / max(s.y, 1.) + .5, 0., 1.)), face);
  if (gloss > 0.) Put(glossColor_, face * (1. - Cover(Distance(p - vec2(0, gloss), s, ri), px)));
  o *= more_.y;
}
// Drawn smaller than it is, a picture needs several samples for each pixel: with one, thin lines break up.
vec4 Picture() {
  vec2 x = dFdx(at), y = dFdy(at);
  float spread = .25 * clamp(length(x * vec2(textureSize(page, 0))) - 1., 0., 1.);
  vec2 a = (x + y) * spread, b = (x - y) * spread;
  return .25 * (texture(page, at + a) + texture(page, at - a) + texture(page, at + b) + texture(page, at - b));
}
void main() {
#ifdef BOX
  o = vec4(0);
  Box();
#elif defined(FACE)
  o = paint;
#elif defined(GLYPH)
  o = paint * texture(page, at).r;
#else
  o = paint * Picture();
#endif
#ifdef MASKED
  float seen = 1.;
  if (more_.z < 1.) {
    float share = what_.z > .5 ? fract(atan(p.x, -p.y) / 6.2831853 + 1.) : p.x / size.x + .5;
    seen *= step(share, more_.z);
  }
  vec2 a = spot - clip_.xy, b = clip_.xy + clip_.zw - spot;
  seen *= clamp(min(min(a.x, a.y), min(b.x, b.y)) / px + .5, 0., 1.);
  if (more_.x > 0.) {
    vec2 q = spot - round_.xy - round_.zw * .5, turn = vec2(cos(more_.w), sin(more_.w));
    seen *= Cover(Distance(vec2(dot(q, turn), q.y * turn.x - q.x * turn.y), round_.zw, more_.x), px);
  }
  seen *= clamp(min(spot.y - fade_.x, fade_.y - spot.y) / FADE, 0., 1.);
  o *= seen;
#endif
})";

const char* KindNames[] = {"BOX", "GLYPH", "PICTURE", "TEXTURE", "FACE"};  // as DrawItem::Kind, and the face

struct Attribute {
  GLint count;
  size_t offset;
};
constexpr size_t Style = offsetof(DrawItem, style);
const Attribute Attributes[] = {{3, offsetof(DrawItem, kind)},
                                {4, offsetof(DrawItem, center)},
                                {4, offsetof(DrawItem, down)},
                                {4, offsetof(DrawItem, uv)},
                                {4, offsetof(DrawItem, clip)},
                                {4, offsetof(DrawItem, round)},
                                {4, offsetof(DrawItem, roundRadius)},
                                {4, Style + offsetof(BoxStyle, radius)},
                                {2, Style + offsetof(BoxStyle, drop)},
                                {4, Style + offsetof(BoxStyle, top)},
                                {4, Style + offsetof(BoxStyle, bottom)},
                                {4, Style + offsetof(BoxStyle, lineColor)},
                                {4, Style + offsetof(BoxStyle, lipColor)},
                                {4, Style + offsetof(BoxStyle, glossColor)},
                                {4, Style + offsetof(BoxStyle, dropColor)},
                                {2, offsetof(DrawItem, fade)}};

bool IsOpaque(const DrawItem& item) { return item.alpha >= 1 && item.style.top.a >= 1 && item.style.bottom.a >= 1; }

bool IsFaded(const DrawItem& item) {
  const float half = std::fabs(item.right.y) + std::fabs(item.down.y);
  return item.center.y - half < item.fade.x + DrawItem::FadeLength ||
         item.center.y + half > item.fade.y - DrawItem::FadeLength;
}

// Turned, round, faded or partly shown items.
bool IsMasked(const DrawItem& item) {
  return IsFaded(item) || item.right.y != 0 || item.down.x != 0 || item.right.x == 0 || item.down.y == 0 ||
         item.fill < 1 || item.roundRadius > 0;
}

// The part of a box that shows only its face, in whole pixels; empty if there is none.
Rect FaceOf(const DrawItem& box, float px) {
  const BoxStyle& s = box.style;
  const bool isBare = s.line <= 0 && s.lip <= 0 && s.drop <= 0 && s.soft <= 0;
  if (IsMasked(box) || !(isBare || IsOpaque(box))) return {};
  const float side = std::max(s.radius, s.line);
  const Vec2 scale{std::fabs(box.right.x) * 2 / box.size.x, std::fabs(box.down.y) * 2 / box.size.y};
  const Vec2 from = box.center - Vec2{box.size.x / 2 - side, box.size.y / 2 - s.line - s.gloss} * scale,
             to = box.center + Vec2{box.size.x / 2 - side, box.size.y / 2 - s.line - s.lip} * scale;
  const Rect& c = box.clip;
  auto up = [px](float v) { return std::ceil(v / px - .01f) * px; };
  auto down = [px](float v) { return std::floor(v / px + .01f) * px; };
  const float left = up(std::max(from.x, c.x)), top = up(std::max(from.y, c.y));
  return {left, top, down(std::min(to.x, c.x + c.w)) - left, down(std::min(to.y, c.y + c.h)) - top};
}
}  // namespace

CanvasPainter::CanvasPainter(PageTextures& pages) : pages(pages) {
  for (int kind = 0; kind < KindCount; kind++)
    for (int isMasked = 0; isMasked < 2; isMasked++) {
      const std::string defines = fmt::format("#define {}\n#define FADE {:.1f}\n{}", KindNames[kind],
                                              DrawItem::FadeLength, isMasked ? "#define MASKED\n" : "");
      shaders[kind][isMasked] = std::make_unique<Shader>(CanvasVertexSource, CanvasFragmentSource, defines.c_str());
    }
  Gl::GenVertexArrays(1, &state);
  Gl::GenBuffers(1, &buffer);
}

CanvasPainter::~CanvasPainter() {
  Gl::DeleteVertexArrays(1, &state);
  Gl::DeleteBuffers(1, &buffer);
}

// Splits a large box into its face and four strips round it.
void CanvasPainter::Add(const DrawItem& item, float px) {
  constexpr float Large = 10000;  // pixels
  auto add = [&](int kind, const Rect* clip) {
    if (clip && (clip->w <= 0 || clip->h <= 0)) return;
    items.push_back(item);
    if (clip) items.back().clip = *clip;
    const Run run{kind, IsMasked(item), item.page, items.size() - 1};
    if (runs.empty() || !runs.back().Continues(run)) runs.push_back(run);
    runs.back().count++;
  };
  const Rect face = item.kind == DrawItem::Box ? FaceOf(item, px) : Rect{};
  if (face.w <= 0 || face.h <= 0 || face.w * face.h < Large * px * px) return add(item.kind, nullptr);
  const Rect& c = item.clip;
  const float right = face.x + face.w, below = face.y + face.h;
  const Rect strips[] = {{c.x, c.y, c.w, face.y - c.y},
                         {c.x, below, c.w, c.y + c.h - below},
                         {c.x, face.y, face.x - c.x, face.h},
                         {right, face.y, c.x + c.w - right, face.h}};
  for (const Rect& strip : strips) add(DrawItem::Box, &strip);
  add(Face, &face);
}

void CanvasPainter::Upload() const {
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(items.size() * sizeof(DrawItem)), items.data(),
                 GL_STREAM_DRAW);
  for (GLuint i = 0; i < std::size(Attributes); i++) {
    Gl::EnableVertexAttribArray(i);
    Gl::VertexAttribDivisor(i, 1);
  }
}

// A page, or a picture of the renderer; 0 for boxes, and as long as there is no such picture.
unsigned CanvasPainter::TextureOf(const Run& run, const RendererPicture& pictureOf) const {
  switch (run.kind) {
    case DrawItem::Glyph:
      return pages.Letters(run.page);
    case DrawItem::Picture:
      return pages.Sprites(run.page);
    case DrawItem::Texture:
      return pictureOf(run.page);
    default:
      return 0;
  }
}

// The items are used as instance data directly; the offset of the attributes selects the first one of a run.
void CanvasPainter::DrawRun(const Run& run) const {
  for (GLuint i = 0; i < std::size(Attributes); i++)
    Gl::VertexAttribPointer(i, Attributes[i].count, i ? GL_FLOAT : GL_UNSIGNED_BYTE, GL_FALSE, sizeof(DrawItem),
                            reinterpret_cast<const void*>(run.first * sizeof(DrawItem) + Attributes[i].offset));
  Gl::DrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(run.count));
}

void CanvasPainter::Draw(const DrawList& list, int width, int height, const RendererPicture& pictureOf) {
  if (list.items.empty()) return;
  const float px = list.screen.y / static_cast<float>(height);
  items.clear();
  runs.clear();
  for (const DrawItem& item : list.items) Add(item, px);
  Upload();
  pages.Update();
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  Gl::Disable(GL_DEPTH_TEST);
  Gl::Disable(GL_CULL_FACE);
  Gl::Enable(GL_BLEND);
  Gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  for (const Run& run : runs) {
    const bool isBox = run.kind == DrawItem::Box || run.kind == Face;
    const unsigned texture = TextureOf(run, pictureOf);
    if (!texture && !isBox) continue;
    Gl::BindTexture(GL_TEXTURE_2D, texture);
    Shader& shader = *shaders[run.kind][run.isMasked];
    shader.Use();
    shader.Set("screen", list.screen);
    shader.Set("px", px);
    shader.Set("page", 0);
    DrawRun(run);
  }
  Gl::Disable(GL_BLEND);
  Gl::Enable(GL_CULL_FACE);
}
