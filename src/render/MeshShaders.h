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
layout(location = 6) in vec3 stand;  // its first matrix, its glow, the light of lamps on it
uniform highp sampler2D matrices;
uniform mat4 view, sunView;
uniform vec3 eye, sunDirection, sun, sky, bounce, rim, lamp;
uniform float tide;  // an angle that grows with time
uniform float width;  // of the line, for each metre from the eye
uniform float halo;   // 1: light in place of ink
uniform float waterLine;
#ifdef SOLID
// Light is nearly linear between the corners of a triangle, so it is computed for them only.
out vec4 shade;  // colour in the shadow; how near the sun's reflection is
out vec3 shine;  // what the sun adds at most
out vec4 lit;    // place in the shadow map; how much the surface faces the sun
#ifdef GROUND
uniform vec3 area;  // see GroundLight
out vec3 spot;  // in the picture of the ground's light; how dark figures make it: not below the meadow they stand on
#else
out vec4 edge;  // colour of the rim light; how much the surface is seen from its side
#endif
#endif
#ifdef INK
out vec4 paint;
#endif
void main() {
  int i = int(stand.x + group + .5);
  ivec2 at = ivec2((i & 255) * 3, i >> 8);
  vec4 x = texelFetch(matrices, at, 0), y = texelFetch(matrices, at + ivec2(1, 0), 0),
       z = texelFetch(matrices, at + ivec2(2, 0), 0), p = vec4(position, 1);
  vec3 place = vec3(dot(x, p), dot(y, p), dot(z, p));
#ifdef INK
  vec3 out_ = normalize(vec3(dot(x.xyz, hull), dot(y.xyz, hull), dot(z.xyz, hull)) + 1e-5);
  place += out_ * width * distance(eye, place);
  paint = vec4(mix(pow(color.rgb * tint.rgb * .16 + vec3(.012, .004, .02), vec3(.4545)), vec3(1., .95, .76), halo), 1);
#endif
#ifdef GROUND
  place += hull * sin(tide + dot(position.xz, vec2(.35, .2)));
#endif
  gl_Position = view * vec4(place, 1);
#ifdef SOLID
  vec3 n = normalize(vec3(dot(x.xyz, normal), dot(y.xyz, normal), dot(z.xyz, normal)));
  vec3 c = color.rgb * tint.rgb * (1. + .6 * tint.a);
  float towards = dot(n, sunDirection);
  shade = vec4(c * mix(bounce, sky, n.y * .5 + .5), 0);
  shine = c * sun;
#ifdef GROUND
  spot = vec3((place.xz - area.xy) * area.z, place.y < -.3 ? .4 : 1.);
  if (place.y < waterLine) {  // water also mirrors the bright sky: shadows on it are weak
    shade.rgb += .6 * (towards * .8 + .2) * shine;
    shine *= .4;
  }
#else
  float glazed = color.a < 0. ? 1. : 0., glow = min(1., color.a + 2. * glazed + stand.y + .5 * tint.a);
  shade.rgb = mix(shade.rgb + c * lamp * stand.z, c * 1.25 + .03, glow);
  shine *= 1. - glow;
  vec3 toEye = normalize(eye - place);
  shade.a = glazed * dot(n, normalize(toEye + sunDirection));
  float side = 1. - max(dot(n, toEye), 0.);
  edge = vec4(rim * (c * .6 + .25) * (1. - glow), side * pow(smoothstep(-.3, .6, n.y + .2), .333));
#endif
  // Moved along the normal, most where the sun only grazes: no stripes on slopes.
  lit = vec4((sunView * vec4(place + n * (.12 - .08 * max(towards, 0.)), 1)).xyz * .5 + .5, towards * .8 + .2);
#endif
})";

inline constexpr char MeshFragmentSource[] = R"(
out vec4 result;
#ifdef SOLID
in vec4 shade, lit;
in vec3 shine;
uniform vec3 fog;
uniform vec2 haze;  // density, start
uniform sampler2DShadow shadows;
float Sunshine() {
  float z = lit.z - .0007, k = .0009;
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
#endif
#ifdef GROUND
in vec3 spot;
uniform sampler2D groundLight;
uniform vec3 lampInSun;  // the light of lamps as a part of the sun's
#elif defined(SOLID)
in vec4 edge;
#elif defined(INK)
in vec4 paint;
#endif
void main() {
#ifdef SOLID
  float s = Sunshine();
  vec3 c = shade.rgb + shine * (clamp(lit.w, 0., 1.) * s);
#ifdef GROUND
  vec2 light = texture(groundLight, spot.xy).rg;
  c = c * (1.13 - .65 * min(light.r, spot.z)) + shine * lampInSun * light.g;
#else
  c += edge.rgb * (edge.a * edge.a * edge.a * (.35 + .65 * s));
  float glint = max(shade.a * 10. - 9., 0.);
  c += glint * glint * s * .5;
#endif
  c = mix(c, fog, Fading(max(1. / gl_FragCoord.w - haze.y, 0.) * haze.x));
  result = vec4(ForScreen(c), 1);
#elif defined(INK)
  result = paint;
#else
  result = vec4(0);  // only the depth matters
#endif
})";
