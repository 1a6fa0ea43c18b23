#pragma once
#include <cstddef>

#include "engine/visual/Mesh.h"

// What differs between the copies of a mesh that one call draws.
struct MeshInstance {
  Color tint;  // opacity: flash
  float firstMatrix, glow;
  float lamplight;  // 0 to 1
};

// One mesh in GPU memory, with the attributes of its instances.
class GpuMesh {
 public:
  explicit GpuMesh(const Mesh& mesh);
  ~GpuMesh();
  GpuMesh(const GpuMesh&) = delete;
  void Draw(size_t firstInstance, size_t instances, bool onlyLarge) const;

 private:
  unsigned state = 0, vertices = 0, indices = 0;
  int indexCount = 0, largeIndexCount = 0;
};
