#pragma once
// Random numbers. Three generators are shared by the whole game, so that a run repeats from one seed: `Util::Random` is
// for most rules (drop chances, critical hits, hands of cards), `Util::EngineRandom` for places and order of moving
// things and for some rules (the amounts that enemies drop, the chances of some skills), `Util::Looks` for visuals and
// sounds. A draw added to one does not change what the others give: one more sound changes no battle.
#include <cstdint>
#include <utility>
#include <vector>

#include "base/Math.h"

class RandomGenerator {
 public:
  explicit RandomGenerator(uint64_t seed = 1) { Seed(seed); }
  void Seed(uint64_t seed);

  uint32_t Next();                    // 32 random bits
  int Range(int min, int end);        // min to end - 1; min when the range is empty
  float Range(float min, float max);  // both ends included
  float Float() { return Range(0.f, 1.f); }
  double Fraction() { return Next() / 4294967296.0; }            // 0 included, 1 not
  bool RandomRoll(float chance) { return Fraction() < chance; }  // never at 0, always from 1 on

  template <class T>
  void Shuffle(std::vector<T>& list) {  // from the last place down
    for (int i = static_cast<int>(list.size()) - 1; i > 0; i--) std::swap(list[i], list[Range(0, i + 1)]);
  }
  template <class T>
  std::vector<T> Resuffle(std::vector<T> list) {
    Shuffle(list);
    return list;
  }
  template <class T>
  T RandomList(const std::vector<T>& list) {  // T's default value from an empty list
    return list.empty() ? T() : list[Range(0, static_cast<int>(list.size()))];
  }

  Vec2 InCircle();  // evenly in the circle of radius 1
  Vec2 OnCircle();
  Vec3 OnSphere();
  // Random offsets on the ground: evenly within the radius, or mostly near its rim.
  Vec3 InsideUnitCircle(float radius) { return ToVector3(InCircle() * radius); }
  Vec3 OnUnitCircle(float radius) { return (OnSphere() * radius).OnGround(); }

 private:
  uint64_t state = 0;
};

namespace Util {
inline RandomGenerator Random, EngineRandom, Looks;

// Begins a run: the shared generators, and the seeds that NextSeed gives, follow from this one.
void InitRandom(uint64_t seed);
// For a separate generator, such as that of one weighted draw.
uint64_t NextSeed();
}  // namespace Util
