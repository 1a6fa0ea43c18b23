#include "render/CanvasPainter.h"

#include <cstddef>
#include <iterator>

#include "render/Gl.h"

namespace {
const char* CanvasVertexSource = R"(
layout(location = 0) in vec3 what;        // kind, page, is it a ring
layout(location = 1) in vec4 centerRight;
layout(location = 2) in vec4 downSize;
layout(location = 3) in vec4 uv;
layout(location = 4) in vec4 clip;
layout(location = 5) in vec4 round;
layout(location = 6) in vec4 more;        // radius of round, alpha, fill, turn of round
layout(location = 7) in vec4 edges;       // radius, line, lip, gloss
layout(location = 8) in vec2 shadow;      // drop, soft
layout(location = 9) in vec4 top;
layout(location = 10) in vec4 bottom;
layout(location = 11) in vec4 lineColor;
layout(location = 12) in vec4 lipColor;
layout(location = 13) in vec4 glossColor;
layout(location = 14) in vec4 dropColor;
uniform vec2 screen;
uniform float px;
out vec2 p, at, spot;
flat out vec2 size, shadow_;
flat out vec3 what_;
flat out vec4 more_, clip_, round_, edges_, top_, bottom_, lineColor_, lipColor_, glossColor_, dropColor_;
void main() {
  what_ = what, more_ = more, clip_ = clip, round_ = round, edges_ = edges, shadow_ = shadow, size = downSize.zw;
  top_ = top, bottom_ = bottom, lineColor_ = lineColor, lipColor_ = lipColor, glossColor_ = glossColor, dropColor_ = dropColor;
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2. - 1.;
  float beyond = what.x < .5 ? shadow.x + shadow.y + px : 0.;  // boxes throw shadows outside their rectangle
  p = corner * (size * .5 + beyond);
  vec2 share = p / max(size * .5, vec2(1e-4));
  at = uv.xy + uv.zw * (share * .5 + .5);
  spot = centerRight.xy + centerRight.zw * share.x + downSize.xy * share.y;
  gl_Position = vec4(spot.x / screen.x * 2. - 1., 1. - spot.y / screen.y * 2., 0, 1);
})";

// p is measured from the middle of the item, y down; px is the size of a pixel in layout units. Colours come out
// premultiplied. The renderer's own pictures begin with their lowest row.
const char* CanvasFragmentSource = R"(
in vec2 p, at, spot;
flat in vec2 size, shadow_;
flat in vec3 what_;
flat in vec4 more_, clip_, round_, edges_, top_, bottom_, lineColor_, lipColor_, glossColor_, dropColor_;
uniform sampler2D letters, sprites, picture;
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
}
void main() {
  o = vec4(0);
  int kind = int(what_.x + .5);
  if (kind == 0) Box();
  else if (kind == 1) o = vec4(top_.rgb, 1) * (top_.a * texture(letters, at).r);
  else o = (kind == 2 ? texture(sprites, at) : texture(picture, vec2(at.x, 1. - at.y))) * vec4(top_.rgb * top_.a, top_.a);
  float seen = more_.y;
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
  o *= seen;
  if (o.a < .002) discard;
})";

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
                                {4, Style + offsetof(BoxStyle, dropColor)}};
}  // namespace

CanvasPainter::CanvasPainter(PageTextures& pages) : pages(pages), shader(CanvasVertexSource, CanvasFragmentSource) {
  Gl::GenVertexArrays(1, &state);
  Gl::GenBuffers(1, &buffer);
}

CanvasPainter::~CanvasPainter() {
  Gl::DeleteVertexArrays(1, &state);
  Gl::DeleteBuffers(1, &buffer);
}

// The items are the card's instances as they stand; the first one of a run is chosen by where the attributes begin.
void CanvasPainter::DrawRun(size_t first, size_t end) const {
  if (first == end) return;
  for (GLuint i = 0; i < std::size(Attributes); i++)
    Gl::VertexAttribPointer(i, Attributes[i].count, i ? GL_FLOAT : GL_UNSIGNED_BYTE, GL_FALSE, sizeof(DrawItem),
                            reinterpret_cast<const void*>(first * sizeof(DrawItem) + Attributes[i].offset));
  Gl::DrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(end - first));
}

void CanvasPainter::Draw(const DrawList& list, int width, int height, const std::function<unsigned(int)>& texture) {
  if (list.items.empty()) return;
  pages.Update();
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  Gl::Disable(GL_DEPTH_TEST), Gl::Disable(GL_CULL_FACE), Gl::Enable(GL_BLEND);
  Gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.items.size() * sizeof(DrawItem)), list.items.data(),
                 GL_STREAM_DRAW);
  for (GLuint i = 0; i < std::size(Attributes); i++) Gl::EnableVertexAttribArray(i), Gl::VertexAttribDivisor(i, 1);
  shader.Use();
  shader.Set("screen", list.screen), shader.Set("px", list.screen.y / static_cast<float>(height));
  shader.Set("letters", 0), shader.Set("sprites", 1), shader.Set("picture", 2);

  int bound[] = {-1, -1, -1};  // pages of letters and sprites, number of the picture
  size_t first = 0;
  for (size_t i = 0; i < list.items.size(); i++) {
    const DrawItem& item = list.items[i];
    if (item.kind == DrawItem::Box) continue;
    int unit = item.kind - DrawItem::Glyph;
    if (bound[unit] == item.page) continue;
    unsigned page = unit == 0 ? pages.Letters(item.page) : unit == 1 ? pages.Sprites(item.page) : texture(item.page);
    DrawRun(first, i);
    first = page ? i : i + 1;
    if (!page) continue;
    bound[unit] = item.page;
    Gl::ActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    Gl::BindTexture(GL_TEXTURE_2D, page);
  }
  DrawRun(first, list.items.size());
  Gl::ActiveTexture(GL_TEXTURE0);
  Gl::Disable(GL_BLEND), Gl::Enable(GL_CULL_FACE);
}
