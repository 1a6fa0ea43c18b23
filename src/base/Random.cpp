#include "base/Random.h"

namespace {
RandomGenerator seeds;
}

// PCG32 (O'Neill): small, fast, and the same on every machine, which the standard library's distributions are not.
void RandomGenerator::Seed(uint64_t seed) {
  state = 0;
  Next();
  state += seed;
  Next();
}

uint32_t RandomGenerator::Next() {
  uint64_t old = state;
  state = old * 6364136223846793005u + 1442695040888963407u;
  uint32_t bits = static_cast<uint32_t>(((old >> 18) ^ old) >> 27), turn = static_cast<uint32_t>(old >> 59);
  return bits >> turn | bits << (-turn & 31);
}

int RandomGenerator::Range(int min, int end) {
  if (end <= min) return min;
  uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(end) - min);
  return static_cast<int>(min + static_cast<int64_t>(Next() * count >> 32));
}

float RandomGenerator::Range(float min, float max) {
  return min + (max - min) * (static_cast<float>(Next() >> 8) / static_cast<float>((1 << 24) - 1));
}

Vec2 RandomGenerator::OnCircle() {
  float angle = static_cast<float>(Fraction()) * 2 * Pi;
  return {std::cos(angle), std::sin(angle)};
}
Vec2 RandomGenerator::InCircle() {
  float radius = std::sqrt(Float());
  return OnCircle() * radius;
}
Vec3 RandomGenerator::OnSphere() {
  float height = Range(-1.f, 1.f), radius = std::sqrt(1 - height * height);
  Vec2 around = OnCircle();
  return {around.x * radius, height, around.y * radius};
}

namespace Util {
void InitRandom(uint64_t seed) {
  seeds.Seed(seed);
  Random.Seed(NextSeed());
  EngineRandom.Seed(NextSeed());
  Looks.Seed(seed);
}
uint64_t NextSeed() {
  uint64_t high = seeds.Next();
  return high << 32 | seeds.Next();
}
}  // namespace Util
