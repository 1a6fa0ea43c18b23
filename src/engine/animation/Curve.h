#pragma once
// Keyframe curves: eased between two keys, constant before the first and after the last. They serve animation clips,
// particles, and rules that a designer draws as a curve. In content:
//
//   [0 1, .12 (.92,1.12,.92), .45 1 OutBack]     at 0 s: 1, at 0.12 s: ..., eased into 0.45 s
//   0.5                                          always the same
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Ease.h"

template <class T>
struct Keyed {
  struct Key {
    float time;
    T value;
    std::optional<Ease> ease;  // on the way into this key; none: the caller's default
  };
  std::vector<Key> keys;

  bool IsEmpty() const { return keys.empty(); }
  float Length() const { return keys.empty() ? 0 : keys.back().time; }
  // A default T without keys.
  T At(float time, Ease usual = Ease::Linear) const {
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= time) next++;
    if (next == keys.size()) return keys.empty() ? T{} : keys.back().value;
    if (!next) return keys.front().value;
    const Key &from = keys[next - 1], &to = keys[next];
    return Lerp(from.value, to.value, Eased(to.ease.value_or(usual), (time - from.time) / (to.time - from.time)));
  }

  static bool FromText(std::string_view text, Keyed& out);
  std::string ToText() const;
};

// Up to four numbers of any field: a switch is 0 or 1, a colour its four parts. One number alone stands for all.
struct AnyValue {
  float v[4] = {};
  AnyValue() = default;
  AnyValue(float all) : v{all, all, all, all} {}
  AnyValue(Vec2 p) : v{p.x, p.y} {}
  AnyValue(Vec3 p) : v{p.x, p.y, p.z} {}
  AnyValue(Color c) : v{c.r, c.g, c.b, c.a} {}
  Vec3 ToVec3() const { return {v[0], v[1], v[2]}; }
  bool IsOn() const { return v[0] >= 0.5f; }
  friend AnyValue operator+(AnyValue a, const AnyValue& b) {
    for (int i = 0; i < 4; i++) a.v[i] += b.v[i];
    return a;
  }
  friend AnyValue operator-(AnyValue a, const AnyValue& b) { return a + b * -1; }
  friend AnyValue operator*(AnyValue a, float k) {
    for (float& x : a.v) x *= k;
    return a;
  }
  static bool FromText(std::string_view text, AnyValue& out);
  std::string ToText() const;
};

using Curve = Keyed<float>;
using Curve3 = Keyed<Vec3>;
using AnyCurve = Keyed<AnyValue>;
using Gradient = Keyed<Color>;
