#include "render/ShapePainter.h"

#include <algorithm>
#include <cstddef>

#include "engine/Layer.h"
#include "engine/World.h"
#include "engine/visual/ParticleSystem.h"
#include "render/Gl.h"

namespace {
const char* ShapeVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in float shape;
layout(location = 3) in vec4 color;
layout(location = 4) in vec3 kind;  // additive, lift, length
uniform mat4 view;
uniform vec3 eye;
out vec2 u;
out vec4 paint;
out float additive;
flat out float length_;
flat out int what;
void main() {
  u = uv, paint = color, additive = kind.x, length_ = kind.z, what = int(shape + .5);
  vec4 here = view * vec4(position, 1), nearer = view * vec4(position + normalize(eye - position) * kind.y, 1);
  gl_Position = vec4(here.xy, nearer.z / nearer.w * here.w, here.w);
})";

// a is the coverage, core the cream middle of two-toned shapes. The numbers follow the order of Shape.
const char* ShapeFragmentSource = R"(
in vec2 u;
in vec4 paint;
in float additive;
flat in float length_;
flat in int what;
out vec4 result;
#define S smoothstep
float Tongue(float y) { float h = clamp(y * .5 + .5, 0., 1.); return .775 * sqrt(1. - h) * pow(h, .32); }
void main() {
  float r = length(u), a = 0., core = 0., e = max(.04, 1.5 * fwidth(r)), turn = atan(u.y, u.x) / 6.2832;
  vec3 c = paint.rgb;
  switch (what) {
    case 0: a = pow(max(0., 1. - r), 2.); break;  // glow
    case 1: a = 1. - S(.9, .96, r), core = 1. - S(.4, .5, r); break;  // disc
    case 2: a = mix(.45 * S(.58, .86, r), 1., S(.82, .86, r)) * (1. - S(.93, .98, r)); break;  // ring, lit on its inside
    case 3: {  // spark
      float q = pow(abs(u.x), .55) + pow(abs(u.y), .55);
      a = 1. - S(.92, 1., q), core = 1. - S(.5, .62, q);
      break;
    }
    case 4: {  // puff
      float d = min(min(length(u - vec2(-.38, -.2)) - .48, length(u - vec2(.4, -.24)) - .44),
                    min(length(u - vec2(.02, .26)) - .58, length(u - vec2(0, -.3)) - .5));
      float light = min(length(u - vec2(-.08, .3)) - .46, length(u - vec2(.3, -.1)) - .3);
      a = 1. - S(-e, 0., d), c *= mix(.86, 1., 1. - S(-.03, .03, light));
      break;
    }
    case 5: {  // flame
      float w = Tongue(u.y), w2 = Tongue((u.y + .28) * 1.5);
      a = 1. - S(w - e, w, abs(u.x + .12 * sin(u.y * 3.) * (u.y * .5 + .5)));
      core = abs((u.y + .28) * 1.5) < 1. ? 1. - S(w2 - e, w2, abs(u.x * 1.9)) : 0.;
      break;
    }
    case 6: {  // crescent
      float inner = length(u - vec2(-.34, -.1)) - .92;
      a = (1. - S(-.03, 0., r - .95)) * S(0., .03, inner), core = a * S(.2, .24, inner);
      break;
    }
    case 7: {  // streak
      float w = 1. - u.x * u.x;
      a = 1. - S(w - .25, w, abs(u.y)), core = 1. - S(w * .4, w * .5, abs(u.y));
      break;
    }
    case 8: {  // swirl
      float arm = fract(turn * 2. - r * 1.3);
      a = S(0., .1, arm) * (1. - S(.28, .4, arm)) * S(.15, .3, r) * (1. - S(.85, .98, r));
      break;
    }
    case 9: {  // drop
      float w = u.y < -.3 ? sqrt(max(0., .49 - (u.y + .3) * (u.y + .3))) : .7 * pow(max(0., (1. - u.y) / 1.3), 1.3);
      a = 1. - S(w - e, w, abs(u.x)), core = 1. - S(.1, .16, length((u - vec2(-.2, -.35)) * vec2(1., .7)));
      break;
    }
    case 10:  // cross
      a = (1. - S(.34 - e, .34, min(abs(u.x), abs(u.y)))) * (1. - S(.95 - e, .95, max(abs(u.x), abs(u.y))));
      break;
    case 11: a = 1.; break;  // bar
    case 12: a = 1. - S(.2, 1., r), a *= a; break;  // shadow
    case 13: {  // burst
      float w = .62 + .3 * pow(abs(cos(turn * 25.133)), 3.) * (.8 + .2 * sin(turn * 18.85));
      a = 1. - S(w - e, w, r), core = 1. - S(w * .5 - e, w * .5, r);
      c = mix(c, sqrt(c), clamp(1.5 - 1.7 * r / w, 0., 1.));  // hotter towards its middle
      break;
    }
    case 14: a = S(.8, .83, r) * (1. - S(.95, .98, r)) * step(.3, fract(turn * 12.)); break;  // dashes
    case 15:  // column
      a = (1. - S(0., 1., u.y * .5 + .5)) * S(-1., -.8, u.y) * (1. - S(.5, 1., abs(u.x)));
      core = a * (1. - S(0., .35, abs(u.x)));
      break;
    case 16:  // pill
      a = 1. - S(.8, 1., length(vec2(max(0., abs(u.x * length_) - length_ + 1.), u.y)));
      break;
  }
  a *= paint.a;
  if (a < .004) discard;
  c = mix(c, vec3(1., .99, .93), core * .92);
  result = vec4(c * a, a * (1. - additive));
})";

template <class T, class F>
void EachOn(uint32_t layers, F&& f) {
  for (Component* c : World::Running<T>())
    if (MaskOf(c->GetNode().layer) & layers) f(static_cast<const T&>(*c));
}
}  // namespace

ShapePainter::ShapePainter() : shader(ShapeVertexSource, ShapeFragmentSource) {
  Gl::GenVertexArrays(1, &state);
  Gl::BindVertexArray(state);
  Gl::GenBuffers(1, &corners);
  Gl::GenBuffers(1, &indices);
  Gl::BindBuffer(GL_ARRAY_BUFFER, corners);
  Gl::Attribute(0, 3, sizeof(Corner), offsetof(Corner, position));
  Gl::Attribute(1, 2, sizeof(Corner), offsetof(Corner, uv));
  Gl::Attribute(2, 1, sizeof(Corner), offsetof(Corner, shape));
  Gl::Attribute(3, 4, sizeof(Corner), offsetof(Corner, color));
  Gl::Attribute(4, 3, sizeof(Corner), offsetof(Corner, additive));
}

ShapePainter::~ShapePainter() {
  Gl::DeleteVertexArrays(1, &state);
  for (GLuint buffer : {corners, indices}) Gl::DeleteBuffers(1, &buffer);
}

void ShapePainter::Draw(const Projection& view, Vec3 newEye, Quat newFacing, uint32_t layers) {
  eye = newEye;
  facing = newFacing;
  quads.clear();
  auto add = [&](const auto& item) { Add(item); };
  EachOn<SpriteInWorld>(layers, add);
  EachOn<Line>(layers, add);
  EachOn<Trail>(layers, add);
  EachOn<ParticleSystem>(layers, add);
  EachOn<WorldBar>(layers, add);
  if (quads.empty()) return;
  Upload();
  shader.Use();
  shader.Set("view", view);
  shader.Set("eye", eye);
  Gl::Disable(GL_CULL_FACE);
  Gl::Enable(GL_BLEND);
  Gl::DepthMask(GL_FALSE);
  Gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Gl::DrawElements(GL_TRIANGLES, static_cast<GLsizei>(quads.size() * 6), GL_UNSIGNED_INT, nullptr);
  Gl::DepthMask(GL_TRUE);
  Gl::Disable(GL_BLEND);
  Gl::Enable(GL_CULL_FACE);
}

ShapePainter::Brush ShapePainter::BrushOf(const Component& owner, Shape shape, Color color, float additive,
                                          bool isFlat) const {
  Vec3 place = owner.GetNode().WorldPosition();
  // Shapes that lie on the ground are drawn before all others.
  float depth = isFlat ? 1e5f - place.y : Dot(place - eye, facing.Forward());
  return {shape, color, color, additive, isFlat, depth, owner.InstanceId()};
}

void ShapePainter::Stamp(const Brush& brush, Vec3 middle, Vec2 size, float angle) {
  Vec3 right = brush.isFlat ? Vec3{1, 0, 0} : facing.Right(), up = brush.isFlat ? Vec3{0, 0, 1} : facing.Up();
  float c = std::cos(angle * DegreesToRadians), s = std::sin(angle * DegreesToRadians);
  quads.push_back({middle, (right * c + up * s) * (size.x / 2), (up * c - right * s) * (size.y / 2),
                   brush.isFlat ? 0 : .5f + .5f * size.y, brush});
}

void ShapePainter::Stroke(const Brush& brush, Vec3 from, Vec3 to, float width) {
  Vec3 along = (to - from) / 2, view = brush.isFlat ? Vec3{0, 1, 0} : facing.Forward();
  quads.push_back(
      {(from + to) / 2, along, Cross(along, view).Normalized() * (width / 2), brush.isFlat ? 0 : .6f, brush});
}

void ShapePainter::Add(const SpriteInWorld& s) {
  Brush brush = BrushOf(s, s.shape, s.color, s.additive, s.isFlat);
  brush.depth -= s.nearer;
  const float turned = s.isFlat ? s.GetNode().WorldRotation().Euler().y : 0;
  Stamp(brush, s.GetNode().WorldPosition(), s.size * s.GetNode().WorldScale().x, s.angle - turned);
}

void ShapePainter::Add(const Line& line) {
  float end = line.endWidth < 0 ? line.width : line.endWidth, count = static_cast<float>(line.points.size()) - 1;
  Color endColor = line.endColor.a < 0 ? line.color : line.endColor;
  Brush brush = BrushOf(line, line.shape, line.color, line.additive, line.isFlat);
  for (size_t i = 0; i + 1 < line.points.size(); i++) {
    float from = static_cast<float>(i) / count, to = static_cast<float>(i + 1) / count;
    brush.color = Lerp(line.color, endColor, from);
    brush.endColor = Lerp(line.color, endColor, to);
    Stroke(brush, line.GetNode().ToWorld(line.points[i]), line.GetNode().ToWorld(line.points[i + 1]),
           Lerp(line.width, end, (from + to) / 2));
  }
}

void ShapePainter::Add(const Trail& trail) {
  const auto& points = trail.Points();
  Brush brush = BrushOf(trail, Shape::bar, trail.color);
  for (size_t i = 0; i + 1 < points.size(); i++) {
    float from = 1 - points[i].age / trail.time, to = 1 - points[i + 1].age / trail.time;
    brush.color.a = trail.color.a * from;
    brush.endColor.a = trail.color.a * to;
    Stroke(brush, points[i].position, points[i + 1].position, trail.width * to);
  }
}

void ShapePainter::Add(const WorldBar& bar) {
  if (bar.isHiddenWhenFull && bar.fill >= 1) return;
  Vec3 middle = bar.GetNode().WorldPosition() + bar.offset;
  Brush brush = BrushOf(bar, Shape::pill, Color::FromRgb(0x2C1A38, .9f));
  Stamp(brush, middle, {bar.width, bar.height});
  auto stampPart = [&](float part, Color color) {
    part = Clamp01(part);
    brush.color = brush.endColor = color;
    if (part > 0)
      Stamp(brush, middle - facing.Right() * (bar.width * (1 - part) / 2),
            {std::max(.02f, bar.width * part - .05f), bar.height - .07f});
  };
  if (bar.trail > bar.fill) stampPart(bar.trail, bar.trailColor);
  stampPart(bar.fill, bar.color);
}

// All at the depth of their node, so the particles of an effect keep their order.
void ShapePainter::Add(const ParticleSystem& system) {
  auto shape = EnumFrom<Shape>(system.shape);
  if (!shape) return;  // small figures: see MeshPainter
  Brush brush = BrushOf(system, *shape, {}, system.additive, system.flat);
  brush.depth -= static_cast<float>(system.order);
  for (const Particle& p : system.particles) {
    brush.color = brush.endColor = p.color;
    Vec3 half = p.velocity.Normalized() * (p.size / 2);
    if (system.alongWay)
      Stroke(brush, p.position - half, p.position + half, p.size * system.aspect);
    else
      Stamp(brush, p.position, {p.size * system.aspect, p.size}, p.angle);
  }
}

// The farthest first, those of one depth grouped by their owner.
void ShapePainter::MakeVertices() {
  order.clear();
  for (uint32_t i = 0; i < quads.size(); i++) order.push_back({-quads[i].brush.depth, quads[i].brush.owner, i});
  std::ranges::sort(order);
  vertices.clear();
  for (const Place& place : order) {
    const Quad& quad = quads[place.quad];
    const Brush& brush = quad.brush;
    const float length = brush.shape == Shape::pill ? quad.right.Length() / quad.up.Length() : 1;
    auto corner = [&](float x, float y) {
      vertices.push_back({quad.middle + quad.right * x + quad.up * y,
                          {x, y},
                          static_cast<float>(brush.shape),
                          x < 0 ? brush.color : brush.endColor,
                          brush.additive,
                          quad.lift,
                          length});
    };
    corner(-1, -1);
    corner(1, -1);
    corner(1, 1);
    corner(-1, 1);
  }
}

void ShapePainter::Upload() {
  MakeVertices();
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, corners);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Corner)), vertices.data(),
                 GL_STREAM_DRAW);
  Gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  if (quads.size() <= indexedQuads) return;
  indexedQuads = quads.size() * 2;
  std::vector<uint32_t> all;
  for (uint32_t i = 0; i < indexedQuads; i++)
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) all.push_back(i * 4 + corner);
  Gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size() * 4), all.data(), GL_STATIC_DRAW);
}
