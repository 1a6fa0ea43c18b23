#pragma once
// A shader program and its uniforms by name.
#include <vector>

#include "base/Math.h"

struct Projection;

// For screen vertices in the unit of `screen`; x points right and y down.
inline constexpr const char* FlatVertexSource = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform vec2 screen;
out vec2 at;
out vec4 paint;
void main() {
  at = uv, paint = color;
  gl_Position = vec4(position.x / screen.x * 2. - 1., 1. - position.y / screen.y * 2., 0, 1);
})";

class Shader {
 public:
  // `defines` is put before both sources: "#define SHADOW\n" makes a variant of the program.
  Shader(const char* vertexSource, const char* fragmentSource, const char* defines = "");
  ~Shader();
  Shader(const Shader&) = delete;

  void Use() const;
  // Call these while the shader is in use, with string literals as names. Names unknown to the source are ignored.
  void Set(const char* name, int value);
  void Set(const char* name, float value);
  void Set(const char* name, Vec2 value);
  void Set(const char* name, Vec3 value);
  void Set(const char* name, const Projection& value);

 private:
  int Location(const char* name);
  unsigned program = 0;
  struct Uniform {
    const char* name;
    int location;
  };
  std::vector<Uniform> uniforms;
};
