#include "render/GroundLight.h"

#include <algorithm>
#include <cmath>

#include "render/Gl.h"

namespace {
const char* DappleVertexSource = R"(
uniform vec3 area;
out vec2 place, fromMiddle;
void main() {
  vec2 uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
  fromMiddle = uv * 2. - 1.;
  place = area.xy + uv / area.z;
  gl_Position = vec4(uv * 2. - 1., 0, 1);
})";

const char* DappleSource = R"(
in vec2 place, fromMiddle;
uniform float depth;
out vec4 result;
float Wave(float x) {  // a sine would cost more
  float s = abs(2. * fract(x) - 1.);
  return s * s * (3. - 2. * s);
}
void main() {
  vec2 q = vec2(.8 * place.x + .6 * place.y, .8 * place.y - .6 * place.x);
  float light = Wave(q.x * .11 + .7 * Wave(q.y * .07)) * Wave(q.y * .15 + .6 * Wave(q.x * .09));
  float strokes = Wave(q.x * .16 + .4 * Wave(q.y * .13)) * Wave(q.y * .62 + .5 * Wave(q.x * .21));
  vec2 edge = clamp(10. - 10. * abs(fromMiddle), 0., 1.);  // plain there, since it repeats outside the picture
  result = vec4(.2 + depth * edge.x * edge.y * (.45 - light - .4 * strokes), 0, 0, 1);
})";

const char* SpotVertexSource = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 from;
layout(location = 2) in vec2 half_;
layout(location = 3) in float reach;
layout(location = 4) in vec2 strength;
uniform vec3 area;
out vec2 at, most;
out float size;
void main() {
  at = from / half_, size = min(half_.x, half_.y) / reach, most = strength;
  gl_Position = vec4((place - area.xy) * area.z * 2. - 1., 0, 1);
})";

const char* SpotSource = R"(
in vec2 at, most;
in float size;
out vec4 result;
void main() {
  float near = max(0., 1. - max(0., (length(at) - 1.) * size));
  result = vec4(most * near * near, 0, 0);
})";

constexpr int Pixels = 192;  // across the picture: all in it is soft
constexpr float DappleDepth = .3f;
}  // namespace

GroundLight::GroundLight()
    : picture(Pixels, Pixels, 1, false),
      dapples(DappleVertexSource, DappleSource),
      spots(SpotVertexSource, SpotSource) {
  Gl::GenVertexArrays(1, &state);
  Gl::BindVertexArray(state);
  Gl::GenBuffers(1, &buffer);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::Attribute(0, 2, sizeof(Corner), offsetof(Corner, place));
  Gl::Attribute(1, 2, sizeof(Corner), offsetof(Corner, from));
  Gl::Attribute(2, 2, sizeof(Corner), offsetof(Corner, half));
  Gl::Attribute(3, 1, sizeof(Corner), offsetof(Corner, reach));
  Gl::Attribute(4, 2, sizeof(Corner), offsetof(Corner, strength));
}

GroundLight::~GroundLight() {
  Gl::DeleteVertexArrays(1, &state);
  Gl::DeleteBuffers(1, &buffer);
}

void GroundLight::AddFoot(const Matrix& figure, const Foot& foot) {
  constexpr float Darkness = .85f, Smallest = .2f, Highest = .5f;  // metres; a figure in the air touches nothing
  const float size = Vec3{figure.m[0][0], figure.m[1][0], figure.m[2][0]}.Length();
  const float width = std::min(foot.half.x, foot.half.y) * size, height = std::fabs(figure.m[1][3]);
  if (width < Smallest || height > Highest) return;
  AddQuad(figure, foot.middle, foot.half, std::clamp(width, .35f, .8f) / size, {Darkness * (1 - height / Highest), 0});
}

void GroundLight::AddPool(Vec3 middle, float radius, float strength) {
  const float wick = radius / 100;
  AddQuad(Matrix::Compose(middle, {}, {1, 1, 1}), {}, {wick, wick}, radius, {0, strength});
}

void GroundLight::AddQuad(const Matrix& figure, Vec2 middle, Vec2 half, float reach, Vec2 strength) {
  auto corner = [&](float x, float z) {
    const Vec2 from{x * (half.x + reach), z * (half.y + reach)};
    const Vec3 at = figure.Point({middle.x + from.x, 0, middle.y + from.y});
    return Corner{{at.x, at.z}, from, half, reach, strength};
  };
  const Corner a = corner(-1, -1), b = corner(1, -1), c = corner(-1, 1), d = corner(1, 1);
  corners.insert(corners.end(), {a, b, c, c, b, d});
}

void GroundLight::Draw(Vec3 middle, float width, bool hasDapples) {
  // It moves in whole texels, so that nothing in it flickers while the camera moves.
  const float texel = width / static_cast<float>(picture.Width());
  auto snapped = [&](float from) { return std::round((from - width / 2) / texel) * texel; };
  area = {snapped(middle.x), snapped(middle.z), 1 / width};
  const Target::Frame frame = picture.DrawFrame();
  Gl::BindFramebuffer(GL_FRAMEBUFFER, frame.frame);
  Gl::Viewport(0, 0, frame.width, frame.height);
  Gl::Disable(GL_DEPTH_TEST);
  Gl::Disable(GL_CULL_FACE);
  Gl::BindVertexArray(0);
  dapples.Use();
  dapples.Set("area", area);
  dapples.Set("depth", hasDapples ? DappleDepth : 0);
  Gl::DrawArrays(GL_TRIANGLES, 0, 3);
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, buffer);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)), corners.data(),
                 GL_STREAM_DRAW);
  Gl::Enable(GL_SCISSOR_TEST);
  Gl::Scissor(1, 1, Pixels - 2, Pixels - 2);
  Gl::Enable(GL_BLEND);
  Gl::BlendFunc(GL_ONE, GL_ONE);
  spots.Use();
  spots.Set("area", area);
  Gl::DrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(corners.size()));
  Gl::Disable(GL_BLEND);
  Gl::Disable(GL_SCISSOR_TEST);
  Gl::Enable(GL_DEPTH_TEST);
  Gl::Enable(GL_CULL_FACE);
}
