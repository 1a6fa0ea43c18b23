#pragma once
// Vectors, rotations and colours of the whole game. x points right, y up, z away from the player's camera; on the
// screen y points down. One unit is a metre in the world and a layout unit on the screen. Angles are degrees, in the
// order y, x, z (yaw, pitch, roll).
#include <algorithm>
#include <cmath>
#include <cstdint>

constexpr float Pi = 3.14159265f;
constexpr float DegreesToRadians = Pi / 180;
// Radians. Rules use these instead of the C library's asin, acos and atan2 for float, which differ in the last bit
// between processors and Debian versions; those for double agree once rounded. Its sin and cos agree as they are.
inline float Asin(float v) { return static_cast<float>(std::asin(double{v})); }
inline float Acos(float v) { return static_cast<float>(std::acos(double{v})); }
inline float Atan2(float y, float x) { return static_cast<float>(std::atan2(double{y}, double{x})); }

struct Vec2 {
  float x = 0, y = 0;
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
  friend constexpr Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  constexpr bool operator==(const Vec2&) const = default;
  float Length() const { return std::sqrt(x * x + y * y); }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;
  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
  friend constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
  friend constexpr Vec3 operator*(float k, Vec3 a) { return a * k; }
  friend constexpr Vec3 operator/(Vec3 a, float k) { return {a.x / k, a.y / k, a.z / k}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  constexpr Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  constexpr Vec3& operator*=(float k) { return *this = *this * k; }
  constexpr bool operator==(const Vec3&) const = default;
  constexpr float SquaredLength() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(SquaredLength()); }
  // Zero for vectors shorter than 1e-5: their direction would be rounding noise.
  Vec3 Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vec3{};
  }
  constexpr Vec3 OnGround() const { return {x, 0, z}; }
};
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
// The ground as a map: z is the map's y.
constexpr Vec2 ToVector2(Vec3 p) { return {p.x, p.z}; }
constexpr Vec3 ToVector3(Vec2 p, float y = 0) { return {p.x, y, p.y}; }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }
// The rules treat points closer than 1e-5 as the same place.
constexpr bool AlmostEqual(Vec3 a, Vec3 b) { return (a - b).SquaredLength() < 1e-10f; }
inline bool AlmostEqual(float a, float b) {
  return std::fabs(a - b) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), 8 * 1.401298e-45f);
}

template <class T>
constexpr T Lerp(T a, T b, float t) {
  return a + (b - a) * t;
}
constexpr float Clamp01(float v) { return std::clamp(v, 0.f, 1.f); }

struct Rect {
  float x = 0, y = 0, w = 0, h = 0;
  constexpr bool operator==(const Rect&) const = default;
  constexpr float Right() const { return x + w; }
  constexpr float Bottom() const { return y + h; }
  constexpr Vec2 Center() const { return {x + w / 2, y + h / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
  constexpr Rect Intersection(const Rect& o) const {
    float left = std::max(x, o.x), top = std::max(y, o.y);
    return {left, top, std::max(0.f, std::min(Right(), o.Right()) - left),
            std::max(0.f, std::min(Bottom(), o.Bottom()) - top)};
  }
  constexpr Rect Grown(float by) const { return {x - by, y - by, w + 2 * by, h + 2 * by}; }
};

// Straight sRGB colour with opacity, each 0 to 1 (more is allowed for flashes).
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  static constexpr Color FromRgb(uint32_t rgb, float alpha = 1) {
    return {((rgb >> 16) & 255) / 255.f, ((rgb >> 8) & 255) / 255.f, (rgb & 255) / 255.f, alpha};
  }
  friend constexpr Color operator+(Color p, Color q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }
  friend constexpr Color operator-(Color p, Color q) { return {p.r - q.r, p.g - q.g, p.b - q.b, p.a - q.a}; }
  friend constexpr Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
  friend constexpr Color operator*(Color p, float k) { return {p.r * k, p.g * k, p.b * k, p.a * k}; }
  constexpr bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

struct Quat {
  float x = 0, y = 0, z = 0, w = 1;
  constexpr bool operator==(const Quat&) const = default;
  friend constexpr Quat operator*(Quat a, Quat b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y - a.x * b.z + a.y * b.w + a.z * b.x,
            a.w * b.z + a.x * b.y - a.y * b.x + a.z * b.w, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  friend constexpr Vec3 operator*(Quat q, Vec3 v) {
    Vec3 u{q.x, q.y, q.z}, t = 2 * Cross(u, v);
    return v + t * q.w + Cross(u, t);
  }
  constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
  constexpr Vec3 Forward() const { return *this * Vec3{0, 0, 1}; }
  constexpr Vec3 Up() const { return *this * Vec3{0, 1, 0}; }
  constexpr Vec3 Right() const { return *this * Vec3{1, 0, 0}; }
  Vec3 Euler() const;  // degrees, each in [0, 360)

  static Quat AngleAxis(float degrees, Vec3 axis);
  static Quat FromEuler(Vec3 degrees);
  // Looks along forward with up as far up as possible; the identity for a direction of (nearly) no length.
  static Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
};
Quat Normalized(Quat q);             // accumulated rotations drift from unit length
float AngleBetween(Quat a, Quat b);  // degrees; 0 for rotations that are the same but for rounding
float AngleBetween(Vec3 a, Vec3 b);  // degrees, 0 to 180
Quat Slerp(Quat a, Quat b, float t);
Quat RotateTowards(Quat from, Quat to, float maxDegrees);

// Rows of an affine transform: what the graphics card takes for an instance.
struct Matrix {
  float m[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  static Matrix Compose(Vec3 position, Quat rotation, Vec3 scale);
  Vec3 Point(Vec3 p) const { return Direction(p) + Vec3{m[0][3], m[1][3], m[2][3]}; }
  constexpr Vec3 Direction(Vec3 v) const {
    return {m[0][0] * v.x + m[0][1] * v.y + m[0][2] * v.z, m[1][0] * v.x + m[1][1] * v.y + m[1][2] * v.z,
            m[2][0] * v.x + m[2][1] * v.y + m[2][2] * v.z};
  }
  Vec3 Translation() const { return {m[0][3], m[1][3], m[2][3]}; }
  friend Matrix operator*(const Matrix& a, const Matrix& b);
  Matrix Inverse() const;
};

// Follows target like a spring without overshoot; velocity is the caller's state, smoothTime about the lag in seconds.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float dt);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float maxSpeed, float dt);

// Conversions for the rules. Values out of range, infinities and not-a-number give defined results: the nearest 32-bit
// integer, and the smallest one for not-a-number.
int ToInt(double v);          // towards zero
int RoundHalfEven(double v);  // 2.5 -> 2, 3.5 -> 4
int RoundHalfAway(double v);  // 2.5 -> 3
int CeilToInt(double v);
int FloorToInt(double v);
