#pragma once
// A camera in the world, placed and turned by its node. It computes the projections for rendering and for touches, also
// in headless runs. Points on the screen are layout units from the upper left corner, as on the canvas.
#include "engine/Component.h"
#include "engine/Layer.h"

// World to clip space, as rows of a 4x4 matrix: x/w and y/w run from -1 to 1. In perspective w is the distance along
// the view, else 1.
struct Projection {
  float m[4][4] = {};
  struct Point {
    float x, y, z, w;
  };
  Point operator*(Vec3 p) const;
  Vec2 ToScreen(Vec3 world) const;  // as Camera::ToScreen, for many points: computing the view is slow
  static Projection Perspective(const Matrix& eye, float fieldOfView, float aspect, float near, float far);
  // `halfHeight` metres above and below the middle.
  static Projection Parallel(const Matrix& eye, float halfHeight, float aspect, float near, float far);
};

class Camera : public Component {
 public:
  float fieldOfView = 30;  // degrees from the lower to the upper edge
  float halfHeight = 0;    // above 0: orthographic, with so many metres above and below the middle (minimap)
  float near = 1, far = 400;
  // Of Layer.h. The map and effects above windows are drawn separately.
  uint32_t layers = ~(MaskOf(static_cast<int>(Layer::ui)) | MaskOf(static_cast<int>(Layer::minimap)));
  int texture = -1;  // the number by which a RawImage shows its picture; -1: it draws the screen
  int pixels = 256;  // across that picture
  // 0 grey, 1 as painted. The screen loses its colours while the hero lies asleep.
  float saturation = 1;
  RECORD(Camera, fieldOfView, halfHeight, near, far, layers, texture, pixels, saturation)

  // Size of the window in layout units: never less than this on either side, wider on long phones.
  static inline Vec2 Screen{1920, 1080};
  // The texture of the blurred world behind windows, rendered once, at the next draw, when `wantsBlurred` is set. The
  // textures of cameras have higher numbers.
  static constexpr int BlurredWorld = 0;
  static inline bool wantsBlurred = false;
  static Camera* Main();  // that of the screen; null when none runs

  Projection View(float aspect) const;
  Projection View() const { return View(Screen.x / Screen.y); }
  // z is the distance along the view, negative behind the camera; there x and y are those of the mirrored point.
  Vec3 ToScreen(Vec3 world) const;
};
