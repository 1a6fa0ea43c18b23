#pragma once
// The clocks of the game. Game time stops with pause and follows the game's speed; real time does neither and is never
// shortened, so the first frame after the phone was asleep may hold hours of it. Both advance once a frame, by the
// frame loop alone: within one frame all code reads the same time, and a scripted run can set it.
#include <cstdint>

struct FrameTime {
  static constexpr float FixedStep = 0.02f;  // seconds of game time in one step of physics and triggers
  // Most real seconds that one frame turns into game time, before `speed` applies. A longer frame (loading, a stall)
  // slows the game down instead of letting things jump through walls.
  static constexpr float LongestDelta = 0.1f;

  float delta = 0;      // game time of this frame, in seconds
  float realDelta = 0;  // real time of this frame
  double game = 0;      // game time since the start
  double real = 0;      // real time since the start
  int64_t frame = 0;
  float sinceStep = 0;  // game time not yet covered by fixed steps: how far the picture runs ahead of them

  // Pause is a flag and speed a number; neither writes the other, and two pauses end with one resume.
  bool paused = false;
  float speed = 1;

  void Advance(double realSeconds) {
    realDelta = static_cast<float>(realSeconds);
    delta = paused ? 0 : speed * (realDelta < LongestDelta ? realDelta : LongestDelta);
    game += delta;
    real += realSeconds;
    frame++;
  }
};
inline FrameTime Time;
