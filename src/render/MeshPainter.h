#pragma once
// Draws everything solid: the ground, and all figures with one call for each kind. Every figure that stands in the
// world adds its matrices to one texture, from which the card moves its groups; so a hundred poses cost no more calls
// than one.
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/visual/Camera.h"
#include "engine/visual/Mesh.h"
#include "render/Shader.h"

class Daylight;
class Model;
class ParticleSystem;
struct Figure;

// One mesh in the card's memory, with the attributes of its instances.
class CardMesh {
 public:
  explicit CardMesh(const Mesh& mesh);
  ~CardMesh();
  CardMesh(const CardMesh&) = delete;
  void Draw(size_t firstInstance, size_t instances, bool onlyLarge) const;

 private:
  unsigned state = 0, vertices = 0, indices = 0;
  int indexCount = 0, largeIndexCount = 0;
};

class MeshPainter {
 public:
  struct Lighting {
    const Daylight& daylight;
    Projection view, sunView;
    Vec3 eye;
    unsigned shadowMap;
  };
  explicit MeshPainter(bool hasSoftShadows);
  ~MeshPainter();

  // Takes over what stands in the world now. What neither the view nor the sun's view holds is left out.
  void Gather(const Projection& view, const Projection& sunView, uint32_t layers);
  void DrawShadows(const Projection& sunView);
  void Draw(const Lighting& lighting, bool hasOutlines);

 private:
  // What the card reads for each standing figure.
  struct Instance {
    Color tint;  // opacity: flash
    float firstMatrix, glow;
  };
  enum List { Outlined, Plain, Through, Shadows, ListCount };  // Through: seen also where others cover them
  struct Kind {
    const Figure* figure;
    std::unique_ptr<CardMesh> mesh, shell;  // the shell gives ink line and shadow
    std::vector<Matrix> stand;              // of each group at rest
    float radius = 0;                       // metres around the feet that hold all of it
    std::vector<Instance> lists[ListCount];
    size_t starts[ListCount] = {};  // in the instance buffer
  };
  Kind* Find(const std::string& figure, bool isMirrored = false);
  Kind& AddKind(const Figure& figure, bool isMirrored);
  void Clear();
  void Add(Model& model);
  void Add(const ParticleSystem& system);
  float AddMatrices(Model& model, const Kind& kind);
  void GatherGround(uint32_t layers);
  void Upload();
  enum Detail { Whole, Shell, LargeShell };  // a shell without the small parts
  void DrawLists(List first, List last, Detail detail) const;
  void DrawInk(List list, Detail detail, const Lighting& lighting);
  void DrawThrough(const Lighting& lighting);

  static void Light(Shader& shader, const Lighting& lighting);

  Shader solid, soil, ink, flat;  // soil: the ground, without the rim of light that figures have
  std::vector<std::unique_ptr<Kind>> kinds;
  std::map<std::string, Kind*, std::less<>> byName[2];  // as drawn, and mirrored; null for what does not exist
  int figuresEdition = 0;
  struct Soil {
    std::unique_ptr<CardMesh> mesh, shell;
    uint64_t state = 0;
  };
  std::map<uint32_t, Soil> soils;  // by the layers that a camera sees
  Soil* ground = nullptr;          // that of the picture in work
  Projection view, sunView;
  size_t outlinedCount = 0;
  std::vector<const Model*> shownThrough;
  Color throughColor;
  std::vector<Matrix> matrices;
  std::vector<Instance> instances;
  unsigned instanceBuffer = 0, matrixTexture = 0;
  int matrixRows = 0;

  friend class CardMesh;
};
