#pragma once
// What falls on the ground besides the sun and its shadows, as a small picture of the ground seen from above: the soft
// dark where figures touch it (red), and the light of lamps (green). The shader of the ground reads it with one sample.
#include <vector>

#include "base/Math.h"
#include "render/Shader.h"
#include "render/Target.h"

class GroundLight {
 public:
  GroundLight();
  ~GroundLight();

  // Where a figure touches the ground: an ellipse in its own space.
  struct Foot {
    Vec2 middle, half;  // metres; half of 0: it touches nothing
  };
  void Clear() { corners.clear(); }
  void AddFoot(const Matrix& figure, const Foot& foot);
  void AddPool(Vec3 middle, float radius, float strength);

  // A square of so many metres. Dapples are soft spots, metres wide, as on painted wood: large plain surfaces look
  // dead.
  void Draw(Vec3 middle, float width, bool hasDapples);
  unsigned Texture() const { return picture.Texture(); }
  Vec3 Area() const { return area; }  // x and z of its corner, and what turns metres into its width

 private:
  struct Corner {
    Vec2 place;     // on the ground
    Vec2 from;      // metres from the middle of the ellipse
    Vec2 half;      // of the ellipse
    float reach;    // metres from its edge to where nothing is left
    Vec2 strength;  // at the edge: how dark, how light
  };
  void AddQuad(const Matrix& figure, Vec2 middle, Vec2 half, float reach, Vec2 strength);

  Target picture;
  Shader dapples, spots;
  std::vector<Corner> corners;
  Vec3 area;
  unsigned state = 0, buffer = 0;
};
