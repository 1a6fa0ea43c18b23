#include "base/Math.h"

#include <limits>

namespace {
float Wrapped(float degrees) {
  degrees = std::fmod(degrees, 360.f);
  if (degrees < 0) degrees += 360;
  return degrees >= 360 ? 0 : degrees;
}

constexpr float Dot(Quat a, Quat b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
}  // namespace

Quat Normalized(Quat q) {
  float k = 1 / std::sqrt(Dot(q, q));
  return {q.x * k, q.y * k, q.z * k, q.w * k};
}

Vec3 Quat::Euler() const {
  Vec3 f = Forward();
  float sinPitch = std::clamp(-f.y, -1.f, 1.f), yaw, roll;
  if (std::fabs(sinPitch) > 0.99999f) {  // looking straight up or down: roll and yaw are one, call it yaw
    Vec3 r = Right();
    yaw = Atan2(-r.z, r.x);
    roll = 0;
  } else {
    yaw = Atan2(f.x, f.z);
    roll = Atan2(Right().y, Up().y);
  }
  return Vec3{Wrapped(Asin(sinPitch) / DegreesToRadians), Wrapped(yaw / DegreesToRadians),
              Wrapped(roll / DegreesToRadians)};
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
  float half = degrees * DegreesToRadians / 2;
  Vec3 v = axis.Normalized() * std::sin(half);
  return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::FromEuler(Vec3 d) {
  return AngleAxis(d.y, {0, 1, 0}) * AngleAxis(d.x, {1, 0, 0}) * AngleAxis(d.z, {0, 0, 1});
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
  Vec3 z = forward.Normalized();
  if (z == Vec3{}) return {};
  Vec3 x = Cross(up, z).Normalized();
  if (x == Vec3{}) x = std::fabs(z.y) > 0.5f ? Vec3{1, 0, 0} : Cross(Vec3{0, 1, 0}, z).Normalized();
  Vec3 y = Cross(z, x);
  float trace = x.x + y.y + z.z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  if (x.x > y.y && x.x > z.z) {
    float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

float AngleBetween(Quat a, Quat b) {
  float dot = std::min(std::fabs(Dot(a, b)), 1.f);
  return dot > 1 - 1e-6f ? 0 : 2 * Acos(dot) / DegreesToRadians;
}

float AngleBetween(Vec3 a, Vec3 b) {
  float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
  return lengths < 1e-15f ? 0 : Acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)) / DegreesToRadians;
}

Quat Slerp(Quat a, Quat b, float t) {
  float dot = Dot(a, b), sign = dot < 0 ? -1.f : 1.f;
  dot = std::min(std::fabs(dot), 1.f);
  float p = 1 - t, q = t;
  if (dot < 0.9995f) {
    float angle = Acos(dot), s = std::sin(angle);
    p = std::sin((1 - t) * angle) / s;
    q = std::sin(t * angle) / s;
  }
  q *= sign;
  return Normalized({a.x * p + b.x * q, a.y * p + b.y * q, a.z * p + b.z * q, a.w * p + b.w * q});
}

Quat RotateTowards(Quat from, Quat to, float maxDegrees) {
  float angle = AngleBetween(from, to);
  return angle <= maxDegrees ? to : Slerp(from, to, maxDegrees / angle);
}

Matrix Matrix::Compose(Vec3 p, Quat q, Vec3 s) {
  Vec3 x = q.Right() * s.x, y = q.Up() * s.y, z = q.Forward() * s.z;
  return {{{x.x, y.x, z.x, p.x}, {x.y, y.y, z.y, p.y}, {x.z, y.z, z.z, p.z}}};
}

Matrix operator*(const Matrix& a, const Matrix& b) {
  Matrix r;
  for (int i = 0; i < 3; i++)
    for (int j = 0; j < 4; j++)
      r.m[i][j] = a.m[i][0] * b.m[0][j] + a.m[i][1] * b.m[1][j] + a.m[i][2] * b.m[2][j] + (j == 3 ? a.m[i][3] : 0);
  return r;
}

Matrix Matrix::Inverse() const {
  Vec3 a{m[0][0], m[1][0], m[2][0]}, b{m[0][1], m[1][1], m[2][1]}, c{m[0][2], m[1][2], m[2][2]};
  Vec3 bc = Cross(b, c), ca = Cross(c, a), ab = Cross(a, b);
  float det = Dot(a, bc);
  if (det == 0) return {};  // a scale of zero has no inverse
  Matrix r{{{bc.x / det, bc.y / det, bc.z / det, 0},
            {ca.x / det, ca.y / det, ca.z / det, 0},
            {ab.x / det, ab.y / det, ab.z / det, 0}}};
  Vec3 t = r.Direction(Translation());
  r.m[0][3] = -t.x;
  r.m[1][3] = -t.y;
  r.m[2][3] = -t.z;
  return r;
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float maxSpeed, float dt) {
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2 / smoothTime, x = omega * dt;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // close to exp(-x) and stable for long frames
  Vec3 change = current - target;
  float longest = maxSpeed * smoothTime, length = change.Length();
  if (length > longest) change *= longest / length;
  Vec3 goal = current - change, push = (velocity + omega * change) * dt;
  velocity = (velocity - omega * push) * decay;
  Vec3 result = goal + (change + push) * decay;
  if (Dot(target - current, result - target) > 0) {
    result = target;
    velocity = {};
  }
  return result;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float dt) {
  Vec3 v{velocity, 0, 0};
  float result = SmoothDamp(Vec3{current, 0, 0}, Vec3{target, 0, 0}, v, smoothTime, maxSpeed, dt).x;
  velocity = v.x;
  return result;
}

int ToInt(double v) {
  using Limits = std::numeric_limits<int>;
  if (!(v > Limits::min())) return Limits::min();
  return v >= Limits::max() ? Limits::max() : static_cast<int>(v);
}
int RoundHalfEven(double v) { return ToInt(std::nearbyint(v)); }
int RoundHalfAway(double v) { return ToInt(std::round(v)); }
int CeilToInt(double v) { return ToInt(std::ceil(v)); }
int FloorToInt(double v) { return ToInt(std::floor(v)); }
