#include "render/GpuMesh.h"

#include <cstring>
#include <string_view>
#include <unordered_map>

#include "render/Gl.h"

namespace {
struct VertexHash {
  size_t operator()(const Vertex& v) const {
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(&v), sizeof v});
  }
};
struct VertexEqual {
  bool operator()(const Vertex& a, const Vertex& b) const { return !std::memcmp(&a, &b, sizeof a); }
};

GLuint Buffer(GLenum kind, const void* data, size_t size) {
  GLuint buffer = 0;
  Gl::GenBuffers(1, &buffer);
  Gl::BindBuffer(kind, buffer);
  Gl::BufferData(kind, static_cast<GLsizeiptr>(size), data, GL_STATIC_DRAW);
  return buffer;
}
}  // namespace

// Joins equal corners: the GPU transforms each of them once.
GpuMesh::GpuMesh(const Mesh& mesh) {
  std::unordered_map<Vertex, uint32_t, VertexHash, VertexEqual> known;
  std::vector<Vertex> joined;
  std::vector<uint32_t> order;
  known.reserve(mesh.vertices.size());
  order.reserve(mesh.vertices.size());
  for (const Vertex& v : mesh.vertices) {
    auto [place, isNew] = known.emplace(v, joined.size());
    if (isNew) joined.push_back(v);
    order.push_back(place->second);
  }
  indexCount = static_cast<int>(order.size());
  largeIndexCount = static_cast<int>(mesh.largeVertices);
  Gl::GenVertexArrays(1, &state);
  Gl::BindVertexArray(state);
  vertices = Buffer(GL_ARRAY_BUFFER, joined.data(), joined.size() * sizeof(Vertex));
  Gl::Attribute(0, 3, sizeof(Vertex), offsetof(Vertex, position));
  Gl::Attribute(1, 3, sizeof(Vertex), offsetof(Vertex, normal));
  Gl::Attribute(2, 3, sizeof(Vertex), offsetof(Vertex, hull));
  Gl::Attribute(3, 4, sizeof(Vertex), offsetof(Vertex, color));
  Gl::Attribute(4, 1, sizeof(Vertex), offsetof(Vertex, group));
  indices = Buffer(GL_ELEMENT_ARRAY_BUFFER, order.data(), order.size() * sizeof(uint32_t));
}

GpuMesh::~GpuMesh() {
  Gl::DeleteVertexArrays(1, &state);
  for (GLuint buffer : {vertices, indices}) Gl::DeleteBuffers(1, &buffer);
}

// Needs the instance buffer bound: OpenGL ES 3.0 has no base instance.
void GpuMesh::Draw(size_t firstInstance, size_t count, bool onlyLarge) const {
  Gl::BindVertexArray(state);
  size_t start = firstInstance * sizeof(MeshInstance);
  Gl::Attribute(5, 4, sizeof(MeshInstance), start + offsetof(MeshInstance, tint));
  Gl::Attribute(6, 3, sizeof(MeshInstance), start + offsetof(MeshInstance, firstMatrix));
  for (GLuint index : {5u, 6u}) Gl::VertexAttribDivisor(index, 1);
  Gl::DrawElementsInstanced(GL_TRIANGLES, onlyLarge ? largeIndexCount : indexCount, GL_UNSIGNED_INT, nullptr,
                            static_cast<GLsizei>(count));
}
