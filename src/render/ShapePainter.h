#pragma once
// Draws all flat shapes of the world in one call: particles, sprites, lines, trails and bars. The shader computes each
// shape; there is no texture.
#include <vector>

#include "engine/visual/Camera.h"
#include "engine/visual/Paint.h"
#include "render/Shader.h"

class ShapePainter {
 public:
  ShapePainter();
  ~ShapePainter();
  // Draws the flat shapes on these layers as seen by a camera at `eye`.
  void Draw(const Projection& view, Vec3 eye, Quat facing, uint32_t layers);

 private:
  // The look of a component's shapes, and their place in the drawing order.
  struct Brush {
    Shape shape;
    Color color, endColor;  // at the left and the right end
    float additive;
    bool isFlat;
    float depth;  // metres along the view; the farthest is drawn first
    int owner;    // instance id, which orders equal depths
  };
  struct Quad {
    Vec3 middle, right, up;  // half its width and height as vectors
    float lift;              // metres towards the eye, for the depth test only: the ground must not clip the shape
    Brush brush;
  };
  struct Corner {
    Vec3 position;
    Vec2 uv;
    float shape;
    Color color;
    float additive, lift;
    float length;  // of a pill, in units of its height
  };
  struct Place {
    float depth;
    int owner;
    uint32_t quad;
    auto operator<=>(const Place&) const = default;
  };
  Brush BrushOf(const Component& owner, Shape shape, Color color, float additive = 0, bool isFlat = false) const;
  void Stamp(const Brush& brush, Vec3 middle, Vec2 size, float angle = 0);
  void Stroke(const Brush& brush, Vec3 from, Vec3 to, float width);
  void Add(const SpriteInWorld& sprite);
  void Add(const Line& line);
  void Add(const Trail& trail);
  void Add(const WorldBar& bar);
  void Add(const class ParticleSystem& particles);
  void MakeVertices();
  void Upload();

  Shader shader;
  unsigned state = 0, corners = 0, indices = 0;
  size_t indexedQuads = 0;
  Vec3 eye;
  Quat facing;
  std::vector<Quad> quads;
  std::vector<Place> order;
  std::vector<Corner> vertices;
};
