#pragma once
// The shaders of MeshPainter, which compiles them with some of these names defined:
//   SOLID   figures in the light
//   GROUND  with SOLID: flat triangles that the tide may move, without the rim light of figures
//   SOFT    with SOLID: soft shadows
//   INK     the lines around figures
// Without any only the depth is drawn.

inline constexpr char MeshVertexSource[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 hull;
layout(location = 3) in vec4 color;
layout(location = 4) in float group;
layout(location = 5) in vec4 tint;
layout(location = 6) in vec2 stand;  // its first matrix, its glow
uniform highp sampler2D matrices;
uniform mat4 view, sunView;
uniform vec3 eye, sunDirection, sun, sky, bounce;
uniform float tide;  // an angle that grows with time
uniform float halo;  // 1: a wide, light line in place of ink
#ifdef GROUND
uniform float waterLine;
out vec3 shade, shine;  // its triangles are flat: they have one light all over, and the sun's comes on top
#endif
out vec3 place, facing;
out vec3 lit;
out vec4 paint;
void main() {
  int i = int(stand.x + group + .5);
  ivec2 at = ivec2((i & 255) * 3, i >> 8);
  vec4 x = texelFetch(matrices, at, 0), y = texelFetch(matrices, at + ivec2(1, 0), 0),
       z = texelFetch(matrices, at + ivec2(2, 0), 0), p = vec4(position, 1);
  place = vec3(dot(x, p), dot(y, p), dot(z, p));
#ifdef INK
  vec3 out_ = normalize(vec3(dot(x.xyz, hull), dot(y.xyz, hull), dot(z.xyz, hull)) + 1e-5);
  place += out_ * mix(.0011, .0042, halo) * distance(eye, place);
  paint = vec4(mix(pow(color.rgb * tint.rgb * .16 + vec3(.012, .004, .02), vec3(.4545)), vec3(1., .95, .76), halo), 1);
#endif
#ifdef GROUND
  place += hull * sin(tide + dot(position.xz, vec2(.35, .2)));
#endif
  gl_Position = view * vec4(place, 1);
#ifdef SOLID
  facing = normalize(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)));
  paint = vec4(color.rgb * tint.rgb * (1. + .6 * tint.a), min(1., color.a + stand.y + .5 * tint.a));
#ifdef GROUND
  shade = paint.rgb * mix(bounce, sky, facing.y * .5 + .5);
  shine = paint.rgb * sun * clamp(dot(facing, sunDirection) * .8 + .2, 0., 1.);
  if (place.y < waterLine) {  // water also mirrors the bright sky: shadows on it are weak
    shade += .6 * shine;
    shine *= .4;
  }
#endif
  // Moved along the normal, most where the sun only grazes: no stripes on slopes.
  lit = (sunView * vec4(place + facing * (.12 - .08 * max(dot(facing, sunDirection), 0.)), 1)).xyz * .5 + .5;
#endif
})";

inline constexpr char MeshFragmentSource[] = R"(
in vec3 place, facing, lit;
in vec4 paint;
uniform vec3 eye, sunDirection, sun, sky, bounce, rim, fog;
uniform vec2 haze;  // density, start
uniform sampler2DShadow shadows;
#ifdef GROUND
in vec3 shade, shine;
#endif
out vec4 result;
float Sunshine() {
  if (any(greaterThan(abs(lit - .5), vec3(.5)))) return 1.;
  float z = lit.z - .0006, k = .0006;
#ifdef SOFT
  return .25 * (texture(shadows, vec3(lit.xy + vec2(-k, -k), z)) + texture(shadows, vec3(lit.xy + vec2(k, -k), z)) +
                texture(shadows, vec3(lit.xy + vec2(-k, k), z)) + texture(shadows, vec3(lit.xy + vec2(k, k), z)));
#else
  return texture(shadows, vec3(lit.xy, z));
#endif
}
// pow(c, 1 / 2.2) and 1 - exp(-x), near enough to the eye: a drawing program without a graphics card spends a third of
// its time on the exact ones.
vec3 ForScreen(vec3 c) {
  vec3 s = sqrt(clamp(c, 0., 1.));
  return s * (1.15 - .15 * s);
}
float Fading(float x) { return 1. - 1. / (1. + x + .5 * x * x); }
#if defined(GROUND) && defined(SOFT)
// Soft dapples, metres wide, as on painted wood: large plain surfaces look dead. A sine would cost more.
float Wave(float x) {
  float s = abs(2. * fract(x) - 1.);
  return s * s * (3. - 2. * s);
}
uniform float dapples;  // how much they change the light
float Dapple(vec2 p) {
  vec2 q = vec2(.8 * p.x + .6 * p.y, .8 * p.y - .6 * p.x);
  return Wave(q.x * .11 + .7 * Wave(q.y * .07)) * Wave(q.y * .15 + .6 * Wave(q.x * .09));
}
#endif
void main() {
#ifdef GROUND
  vec3 ground = shade + shine * Sunshine();
#ifdef SOFT
  ground *= 1. + dapples * (Dapple(place.xz) - .35);
#endif
  vec3 c = mix(ground, fog, Fading(max(distance(eye, place) - haze.y, 0.) * haze.x));
  result = vec4(ForScreen(c), 1);
#elif defined(SOLID)
  vec3 n = normalize(facing), towards = eye - place;
  float far = length(towards), s = Sunshine();
  vec3 light = mix(bounce, sky, n.y * .5 + .5) + sun * clamp(dot(n, sunDirection) * .8 + .2, 0., 1.) * s;
  vec3 c = paint.rgb * light;
  float f = 1. - max(dot(n, towards) / far, 0.);
  c += rim * f * f * f * (.35 + .65 * s) * (paint.rgb * .6 + .25) * smoothstep(-.3, .6, n.y + .2);
  c = mix(c, paint.rgb * 1.25 + .03, paint.a);
  c = mix(c, fog, Fading(max(far - haze.y, 0.) * haze.x));
  result = vec4(ForScreen(c), 1);
#elif defined(INK)
  result = paint;
#else
  result = vec4(0);  // only the depth matters
#endif
})";
