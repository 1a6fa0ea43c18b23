#include "engine/visual/Camera.h"

#include "engine/World.h"

REGISTER(Component, Camera);

Projection::Point Projection::operator*(Vec3 p) const {
  auto row = [&](int i) { return m[i][0] * p.x + m[i][1] * p.y + m[i][2] * p.z + m[i][3]; };
  return {row(0), row(1), row(2), row(3)};
}

Vec2 Projection::ToScreen(Vec3 world) const {
  Point p = *this * world;
  float w = std::fabs(p.w) > 1e-6f ? p.w : 1e-6f;
  return {(p.x / w + 1) / 2 * Camera::Screen.x, (1 - p.y / w) / 2 * Camera::Screen.y};
}

namespace {
// The projection matrix `lens` times the view matrix of the eye.
Projection Combine(const Matrix& eye, const float (&lens)[4][4]) {
  Matrix toEye = eye.Inverse();
  Projection result;
  for (int i = 0; i < 4; i++)
    for (int j = 0; j < 4; j++) {
      for (int k = 0; k < 3; k++) result.m[i][j] += lens[i][k] * toEye.m[k][j];
      if (j == 3) result.m[i][j] += lens[i][3];
    }
  return result;
}
}  // namespace

Projection Projection::Perspective(const Matrix& eye, float fieldOfView, float aspect, float near, float far) {
  float zoom = 1 / std::tan(fieldOfView * DegreesToRadians / 2), depth = far - near;
  return Combine(
      eye,
      {{zoom / aspect, 0, 0, 0}, {0, zoom, 0, 0}, {0, 0, (far + near) / depth, -2 * far * near / depth}, {0, 0, 1, 0}});
}

Projection Projection::Parallel(const Matrix& eye, float halfHeight, float aspect, float near, float far) {
  float depth = far - near;
  return Combine(eye, {{1 / (halfHeight * aspect), 0, 0, 0},
                       {0, 1 / halfHeight, 0, 0},
                       {0, 0, 2 / depth, -(far + near) / depth},
                       {0, 0, 0, 1}});
}

Camera* Camera::Main() {
  for (Component* c : World::Running<Camera>())
    if (auto* camera = static_cast<Camera*>(c); camera->texture < 0) return camera;
  return nullptr;
}

Projection Camera::View(float aspect) const {
  Matrix eye = Matrix::Compose(GetNode().WorldPosition(), GetNode().WorldRotation(), {1, 1, 1});
  return halfHeight > 0 ? Projection::Parallel(eye, halfHeight, aspect, near, far)
                        : Projection::Perspective(eye, fieldOfView, aspect, near, far);
}

Vec3 Camera::ToScreen(Vec3 world) const {
  Vec2 at = View().ToScreen(world);
  return {at.x, at.y, Dot(world - GetNode().WorldPosition(), GetNode().Forward())};
}
