#pragma once
// What figures stand on: islands in their sea, a meadow, roads and patches of another colour. Each describes its
// surface once; renderers bake all of them into one mesh and do so again when one moves or changes.
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/navigation/NavigationGround.h"
#include "engine/visual/Mesh.h"

// Other colours for the ground at its node and below, by the palette's names: colors={grass=#8FA56B, path=#D9BE8C}.
// Beside the Daylight it colours the whole scene, so that one line gives a stage the light and the soil of its chapter.
class Soil : public Component {
 public:
  std::map<std::string, Color, std::less<>> colors;
  std::string like;  // name of a light whose Soil gives the colours that are not set here
  RECORD(Soil, colors, like)
  const std::map<std::string, Color, std::less<>>& Colors() const;
};

class Ground : public Component {
 public:
  static constexpr float SeaLevel = -1.3f;   // height in metres; the meadows of islands lie at 0
  static constexpr float WaterLine = -1.2f;  // what lies lower is water, or the wet sand beside it

  virtual void Build(Mesh& mesh) const = 0;  // adds its triangles, in the world's space
  // Adds what casts its shadow, with fewer triangles: nothing, unless it is high.
  virtual void BuildShell(Mesh& /*mesh*/) const {}
  // To be called after a field was changed while the scene runs.
  void Changed() { version++; }
  int Version() const { return version; }

  static void Each(const std::function<void(const Ground&)>& visit);

 private:
  int version = 0;
};

// A lump of meadow on a cliff with its beach, shallow water and foam, around the node. Its outline is given by
// radius, seed and depth alone.
class Island : public Ground {
 public:
  float radius = 5;     // metres
  float seed = 1;       // every number gives another outline
  float depth = .85f;   // factor on the outline's z: below 1 it is wider than deep
  bool isHill = false;  // without beach and water: it stands on another one
  RECORD(Island, radius, seed, depth, isHill)
  void Build(Mesh& mesh) const override;
  void BuildShell(Mesh& mesh) const override;
  float FromOutline(Vec3 world) const;  // metres, negative inside
  // On the outline. 0 degrees lie towards the camera, 90 to the right.
  Vec3 EdgeAt(float degrees) const;
  Vec3 Beside(float angle, float offset) const;   // the same in radians, so many metres farther out
  static constexpr float LargestOutline = 1.15f;  // times the radius: the farthest that any outline reaches
};

class Sea : public Ground {
 public:
  float radius = 120;         // metres from the bright middle to the deep rim
  std::string color = "sea";  // palette name; that of the rim has "Deep" appended
  RECORD(Sea, radius, color)
  void Build(Mesh& mesh) const override;
};

class Meadow : public Ground {
 public:
  float radius = 48;
  std::string color = "grass";
  RECORD(Meadow, radius, color)
  void Build(Mesh& mesh) const override;
};

// A flat blob of another colour on the ground.
class Patch : public Ground {
 public:
  float radius = 1, seed = 1, depth = .8f;
  std::string color = "grassLight";
  RECORD(Patch, radius, seed, depth, color)
  void Build(Mesh& mesh) const override;
};

// Square patches of cloth with stitched seams, turned as the node is. Some are missing: grass has grown over them.
class Quilt : public Ground {
 public:
  int columns = 4, rows = 3, seed = 1;
  float patch = 4;  // metres
  std::vector<Color> colors{Color::FromRgb(0x93AA78), Color::FromRgb(0xA29B70), Color::FromRgb(0x86A080),
                            Color::FromRgb(0xA5927A)};
  Color thread = Color::FromRgb(0xDCD3B0);
  RECORD(Quilt, columns, rows, seed, patch, colors, thread)
  void Build(Mesh& mesh) const override;
};

// A smooth ribbon through its points, with a soft rim of earth and trodden grass. Each end is a half circle, or
// straight if it has boards.
class Road : public Ground {
 public:
  std::vector<Vec2> points;  // x and z, from the node
  float width = 3.4f;        // metres
  int boards = 0;            // more than one: a floor of so many planks
  RECORD(Road, points, width, boards)
  void Build(Mesh& mesh) const override;
  void BuildSurface(Mesh& mesh, float height) const;  // only its earth, so many metres above the node
  // Whether the point lies on it, or so many metres beside it.
  bool Covers(Vec3 world, float grown = 0) const;

 private:
  static constexpr int Pieces = 14;  // between two points

  Vec3 At(float place) const;  // 0 at the first point, 1 at the second
  // In the world: on the edge of a layer, to the left of the way for side 1 and to its right for -1; moved to the left.
  Vec3 Edge(float place, float side, float layerWidth, float aside) const;
  void AddLayer(Mesh& mesh, float layerWidth, float height, Color color, float aside = 0) const;
  // Where the lines cross that run so many metres beyond an edge of each road: its place on this one, and on the other.
  std::optional<Vec2> Crossing(const Road& other, float side, float otherSide, float beyond) const;
  struct Corner {           // between an edge of this road and one of another
    float side, otherSide;  // as for Edge
    Vec2 tip, touch;  // where the edges cross, and where the circle touches them: places on this road and the other
    float radius;     // of the circle, in metres
  };
  std::optional<Corner> CornerWith(const Road& other, float side, float otherSide) const;
  void AddCorner(Mesh& mesh, const Road& other, const Corner& corner, float layerWidth, float height,
                 Color color) const;
  void AddCorners(Mesh& mesh, float layerWidth, float height, Color color) const;  // between this and later roads
};

// The walkable ground, coloured by height, and the roads on it, for the map.
class GroundMap : public Ground {
 public:
  std::string low, high;  // names of the palette for the lowest and the highest ground, as the scene's soil has them
  std::string edge;       // that of the line around it
  float edgeWidth = .5f;  // metres
  float reach = .8f;      // metres that the land goes on beyond where a walker's middle can be
  float lowest = 0, highest = 0;  // metres between which the colours run
  RECORD(GroundMap, low, high, edge, edgeWidth, reach, lowest, highest)
  GroundTriangles triangles;
  void Build(Mesh& mesh) const override;
};
