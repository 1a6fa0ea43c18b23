#include "engine/navigation/Avoidance.h"

namespace {
constexpr float Horizon = 1.5f;     // seconds ahead; a longer look makes crowds shy, a shorter one makes them bump
constexpr float Shyness = 1.1f;     // cost of an immediate touch; a turn by 90 degrees costs about 1
constexpr float Grazing = 0.9f;     // part of the room that counts, so that two walkers that touch can still pass
constexpr float Steadiness = 0.1f;  // bonus for the current direction, against dithering
constexpr float Ahead = 0.3f;       // seconds of walking within which there must be ground
constexpr float Close = 0.4f;       // seconds before an unavoidable touch in which it slows down
constexpr float Slowest = 0.1f;     // part of the wanted speed; standing still would look like having arrived

struct Turn {
  float cos, sin, cost;
};
constexpr Turn Turns[] = {{1, 0, 0},
                          {0.940f, 0.342f, 0.15f},
                          {0.940f, -0.342f, 0.15f},  // 20 degrees
                          {0.707f, 0.707f, 0.4f},
                          {0.707f, -0.707f, 0.4f},  // 45
                          {0.259f, 0.966f, 0.8f},
                          {0.259f, -0.966f, 0.8f},  // 75
                          {-0.259f, 0.966f, 1.2f},
                          {-0.259f, -0.966f, 1.2f}};  // 105

// Seconds until the two touch if neither turns, at most the horizon.
float TimeToTouch(const MovingObstacle& other, Vec3 velocity) {
  Vec3 closing = velocity - other.velocity;
  float along = Dot(other.offset, closing), speed = closing.SquaredLength();
  if (along <= 0) return Horizon;
  float room = other.room * Grazing, gap = other.offset.SquaredLength() - room * room;
  if (gap <= 0) return 0;
  float root = along * along - speed * gap;
  return root < 0 ? Horizon : std::min(Horizon, (along - std::sqrt(root)) / speed);
}
}  // namespace

Vec3 AvoidOthers(const NavigationGround& ground, Vec3 position, Vec3 wanted, Vec3 current, int quality,
                 std::span<const MovingObstacle> others) {
  if (others.empty()) return wanted;
  Vec3 best = wanted;
  float lowest = 1e9f, speed = wanted.SquaredLength();
  for (const Turn& turn : std::span(Turns, 1 + 2 * std::clamp(quality, 0, 4))) {
    Vec3 velocity{turn.cos * wanted.x + turn.sin * wanted.z, 0, turn.cos * wanted.z - turn.sin * wanted.x};
    float free = Horizon;
    for (const MovingObstacle& other : others) free = std::min(free, TimeToTouch(other, velocity));
    float cost = turn.cost + Shyness * (1 - free / Horizon) - Steadiness * Dot(velocity, current) / speed;
    if (cost >= lowest) continue;
    if (turn.cost > 0 && !ground.IsWalkable(position + velocity * Ahead)) continue;
    lowest = cost;
    best = velocity * std::clamp(free / Close, Slowest, 1.f);
  }
  return best;
}
