#pragma once
// Flat shapes in the world, drawn by one shader without textures: sprites, lines, trails and bars. They face the
// camera, or lie on the ground. Two-toned and opaque; only lights are additive.
#include <vector>

#include "engine/Component.h"

ENUM(Shape, glow, disc, ring, spark, puff, flame, crescent, streak, swirl, drop, cross, bar, shadow, burst, dashes,
     column, pill)

class SpriteInWorld : public Component {
 public:
  Shape shape = Shape::disc;
  Color color;
  Vec2 size{1, 1};      // metres
  float angle = 0;      // degrees, counter-clockwise
  bool isFlat = false;  // lies on the ground, and turns with its node
  float additive = 0;   // 0 covers, 1 adds light
  float nearer = 0;     // metres towards the camera, to lie on top of its neighbours
  RECORD(SpriteInWorld, shape, color, size, angle, isFlat, additive, nearer)
};

// A band through points of the node's space. Its colour and width run evenly from the first point to the last.
class Line : public Component {
 public:
  std::vector<Vec3> points;
  float width = .1f, endWidth = -1;    // metres; -1: the same
  Color color, endColor{1, 1, 1, -1};  // opacity -1: the same
  Shape shape = Shape::bar;            // streak: every piece is pointed at both ends
  bool isFlat = false;
  float additive = 0;
  RECORD(Line, points, width, endWidth, color, endColor, shape, isFlat, additive)
};

// A band that a moving node leaves behind.
class Trail : public Component {
 public:
  float width = .2f;  // metres at the node; it runs out to nothing
  float time = .3f;   // seconds until a point is gone
  Color color;
  bool isEmitting = true;
  RECORD(Trail, width, time, color, isEmitting)

  void Clear() { points.clear(); }  // a pooled node begins elsewhere: without this a streak crosses the world
  struct Point {
    Vec3 position;
    float age;
  };
  const std::vector<Point>& Points() const { return points; }  // oldest first
  void Enabled() override { Clear(); }
  void LateUpdate() override;

 private:
  std::vector<Point> points;
};

// A bar over a figure's head.
class WorldBar : public Component {
 public:
  float fill = 1;                     // 0 to 1
  float trail = 0;                    // 0 to 1 as well: its part beyond the fill shows what was just lost
  float width = 1.1f, height = .16f;  // metres
  Vec3 offset;                        // from the node, in the world's directions
  Color color = Color::FromRgb(0xFF4A2A), trailColor = Color::FromRgb(0xFFF0D2);
  bool isHiddenWhenFull = true;
  RECORD(WorldBar, fill, trail, width, height, offset, color, trailColor, isHiddenWhenFull)
};
