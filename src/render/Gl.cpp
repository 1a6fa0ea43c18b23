#include "render/Gl.h"

#include <SDL.h>

#include <stdexcept>
#include <string>

void Gl::Load() {
  auto find = [](const char* name) {
    void* function = SDL_GL_GetProcAddress(name);
    if (!function) throw std::runtime_error(std::string("The graphics driver lacks ") + name);
    return function;
  };
#define GL_FIND(name) name = reinterpret_cast<decltype(&::gl##name)>(find("gl" #name));
  FOR_EACH(GL_FIND, GL_FUNCTIONS)
#undef GL_FIND
}

void Gl::Attribute(GLuint index, int floats, size_t stride, size_t offset) {
  EnableVertexAttribArray(index);
  VertexAttribPointer(index, floats, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                      reinterpret_cast<const void*>(offset));
}
