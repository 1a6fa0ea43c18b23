#pragma once
// Draws all solid geometry: the ground, and all figures with one instanced call per kind. The matrices of all figures
// go into one texture, which the vertex shader reads; so a hundred poses cost no more calls than one.
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/visual/Camera.h"
#include "render/GpuMesh.h"
#include "render/GroundLight.h"
#include "render/Shader.h"

class Daylight;
class LightPool;
class Model;
class ParticleSystem;
struct Figure;
struct Quality;

class MeshPainter {
 public:
  struct Lighting {
    const Daylight& daylight;
    Projection view, sunView;
    Vec3 eye;
    unsigned shadowMap;
  };
  explicit MeshPainter(const Quality& quality);
  ~MeshPainter();

  // Collects the ground and the figures in the world, except models outside both the view and the sun's view.
  void Gather(const Projection& view, Vec3 eye, const Projection& sunView, uint32_t layers);
  void DrawShadows(const Projection& sunView);
  // In a square of so many metres. A map has plain colours.
  void DrawGroundLight(Vec3 middle, float width, bool isMap);
  void Draw(const Lighting& lighting, bool hasOutlines);

 private:
  // Covered and Uncovered: of models that are seen through others, those that something covers and the rest. Through:
  // the hero and what it carries, always in front.
  enum List { Outlined, Plain, Covered, Uncovered, Through, Shadows, ListCount };
  struct Kind {
    const Figure* figure;
    struct Form {
      std::unique_ptr<GpuMesh> mesh, shell;  // the shell is for outlines and shadows
    } plain, smooth;
    std::vector<Matrix> stand;    // of each group at rest
    float radius = 0;             // bounding radius around the feet, in metres
    float width = 0, height = 0;  // of a column that holds it; the width is from its middle
    bool isSmooth = false;
    GroundLight::Foot foot;
    std::vector<MeshInstance> lists[ListCount];
    size_t starts[ListCount] = {};  // in the instance buffer
  };
  Kind* Find(const std::string& figure, bool isMirrored = false);
  Kind& AddKind(const Figure& figure, bool isMirrored);
  void Clear();
  void Add(Model& model);
  List ListOf(const Model& model) const;
  void AddCover(const Kind& kind, Vec3 foot, Vec3 scale);
  bool IsCovered(Vec3 foot) const;
  void Add(const ParticleSystem& system);
  float LamplightAt(Vec3 place) const;
  float AddMatrices(Model& model, const Kind& kind);
  void GatherGround(uint32_t layers);
  void Upload();
  enum Detail { Whole, Shell, LargeShell, Shadow };  // the last two have no small parts, and a Shadow few sides
  void DrawLists(List first, List last, Detail detail) const;
  static constexpr float InkWidth = .0011f;  // for each metre from the eye
  void DrawOutlines(List list, Detail detail, const Lighting& lighting, float width = InkWidth, bool isHalo = false);
  void DrawHalo(const Lighting& lighting);
  void DrawThrough(List list, const Lighting& lighting, float opacity);

  static void Light(Shader& shader, const Lighting& lighting);

  Shader figureShader, groundShader, outlineShader, flatShader;  // groundShader: without the rim light of figures
  std::vector<std::unique_ptr<Kind>> kinds;
  std::map<std::string, Kind*, std::less<>> byName[2];  // normal and mirrored; null for unknown names
  int figuresEdition = 0;
  struct GroundMesh {
    std::unique_ptr<GpuMesh> mesh, shell;
    uint64_t state = 0;
  };
  std::map<uint32_t, GroundMesh> groundMeshes;  // by the layers that a camera sees
  GroundLight groundLight;
  GroundMesh* ground = nullptr;  // of the picture being drawn
  Projection view, sunView;
  Vec3 eye;
  struct Cover {
    Vec3 foot;
    float width, height;
  };
  std::vector<Cover> covers;  // tall figures in view
  size_t outlinedCount = 0;
  float seenThrough = 0;  // the most of the covered figures
  const bool mayBeSmooth;
  std::vector<const Model*> shownThrough;
  std::vector<const LightPool*> pools;
  std::vector<Matrix> matrices;
  std::vector<MeshInstance> instances;
  unsigned instanceBuffer = 0, matrixTexture = 0;
  int matrixRows = 0;
};
