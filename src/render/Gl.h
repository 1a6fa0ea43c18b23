#pragma once
// OpenGL ES 3.0, loaded at run time: no graphics library is linked, so the program also runs where there is none.
// Gl::Clear is glClear. For .cpp files of this folder only.
#include <GLES3/gl3.h>

#include <cstddef>

#include "base/ForEach.h"

#define GL_FUNCTIONS                                                                                                \
  ActiveTexture, AttachShader, BindBuffer, BindFramebuffer, BindRenderbuffer, BindTexture, BindVertexArray,         \
      BlendColor, BlendFunc, BlitFramebuffer, BufferData, CheckFramebufferStatus, Clear, ClearColor, ColorMask,     \
      CompileShader, CreateProgram, CreateShader, CullFace, DeleteBuffers, DeleteFramebuffers, DeleteProgram,       \
      DeleteRenderbuffers, DeleteShader, DeleteTextures, DeleteVertexArrays, DepthFunc, DepthMask, Disable,         \
      DrawArrays, DrawArraysInstanced, DrawBuffers, DrawElements, DrawElementsInstanced, Enable,                    \
      EnableVertexAttribArray, FramebufferRenderbuffer, FramebufferTexture2D, GenBuffers, GenFramebuffers,          \
      GenRenderbuffers, GenTextures, GenVertexArrays, GetError, GetIntegerv, GetProgramInfoLog, GetProgramiv,       \
      GetShaderInfoLog, GetShaderiv, GetString, GetUniformLocation, LinkProgram, PixelStorei, PolygonOffset,        \
      ReadPixels, RenderbufferStorageMultisample, Scissor, ShaderSource, TexImage2D, TexParameteri, TexStorage2D,   \
      TexSubImage2D, Uniform1f, Uniform1i, Uniform2f, Uniform3f, UniformMatrix4fv, UseProgram, VertexAttribDivisor, \
      VertexAttribPointer, Viewport

namespace Gl {
#define GL_POINTER(name) inline decltype(&::gl##name) name = nullptr;
FOR_EACH(GL_POINTER, GL_FUNCTIONS)
#undef GL_POINTER
// Needs a current context. Throws std::runtime_error naming the missing function.
void Load();
// `offset` bytes into the bound array buffer, one every `stride` bytes.
void Attribute(GLuint index, int floats, size_t stride, size_t offset);
}  // namespace Gl
