#include "render/Shader.h"

#include <cstring>
#include <stdexcept>
#include <string>

#include "engine/visual/Camera.h"
#include "render/Gl.h"

namespace {
GLuint Compile(GLenum kind, const char* defines, const char* source) {
  GLuint shader = Gl::CreateShader(kind);
  const char* texts[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2DShadow;\n", defines,
                         source};
  Gl::ShaderSource(shader, 3, texts, nullptr);
  Gl::CompileShader(shader);
  GLint isGood = 0;
  Gl::GetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
  if (isGood) return shader;
  char message[2000] = "";
  Gl::GetShaderInfoLog(shader, sizeof message, nullptr, message);
  throw std::runtime_error(std::string("Shader: ") + message);
}
}  // namespace

Shader::Shader(const char* vertexSource, const char* fragmentSource, const char* defines)
    : program(Gl::CreateProgram()) {
  GLuint parts[] = {Compile(GL_VERTEX_SHADER, defines, vertexSource),
                    Compile(GL_FRAGMENT_SHADER, defines, fragmentSource)};
  for (GLuint part : parts) Gl::AttachShader(program, part);
  Gl::LinkProgram(program);
  for (GLuint part : parts) Gl::DeleteShader(part);
  GLint isGood = 0;
  Gl::GetProgramiv(program, GL_LINK_STATUS, &isGood);
  if (isGood) return;
  char message[2000] = "";
  Gl::GetProgramInfoLog(program, sizeof message, nullptr, message);
  throw std::runtime_error(std::string("Shader: ") + message);
}

Shader::~Shader() { Gl::DeleteProgram(program); }

void Shader::Use() const { Gl::UseProgram(program); }

int Shader::Location(const char* name) {
  for (const Uniform& u : uniforms)
    if (u.name == name || !std::strcmp(u.name, name)) return u.location;
  return uniforms.emplace_back(name, Gl::GetUniformLocation(program, name)).location;
}

void Shader::Set(const char* name, int v) { Gl::Uniform1i(Location(name), v); }
void Shader::Set(const char* name, float v) { Gl::Uniform1f(Location(name), v); }
void Shader::Set(const char* name, Vec2 v) { Gl::Uniform2f(Location(name), v.x, v.y); }
void Shader::Set(const char* name, Vec3 v) { Gl::Uniform3f(Location(name), v.x, v.y, v.z); }
void Shader::Set(const char* name, const Projection& v) {
  Gl::UniformMatrix4fv(Location(name), 1, GL_TRUE, &v.m[0][0]);
}
