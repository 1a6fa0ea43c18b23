#pragma once
// Chance as the rules use it. `Util::Random` decides (drops, chances, hands of cards) and draws from `Rolls`;
// `Util::EngineRandom` places and picks what moves in the world and draws from `Scatter`.
#include "base/Random.h"

namespace Util::Random {
inline int Range(int min, int end) { return Rolls.Int(min, end); }  // min to end - 1
inline float Range(float min, float max) { return static_cast<float>(Rolls.Fraction() * (max - min) + min); }
inline bool RandomRoll(float rate) { return Rolls.Fraction() < rate; }  // never at 0, always from 1 on
template <class T>
std::vector<T> Resuffle(std::vector<T> list) {
  Rolls.Shuffle(list);
  return list;
}
}  // namespace Util::Random

namespace Util::EngineRandom {
template <class T>
T RandomList(const std::vector<T>& list) {  // T's default value from an empty list
  return list.empty() ? T() : list[Scatter.Int(0, static_cast<int>(list.size()))];
}
// On the ground around the origin: evenly in the circle, or mostly near its rim.
inline Vec3 InsideUnitCircle(float radius) { return ToVector3(Scatter.InCircle() * radius); }
inline Vec3 OnUnitCircle(float radius) { return (Scatter.OnSphere() * radius).OnGround(); }
}  // namespace Util::EngineRandom
