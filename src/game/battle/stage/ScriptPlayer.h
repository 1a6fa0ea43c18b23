#pragma once
// A player who is in a hurry, and no fool: he plays the running battle for scripts and measurements.
#include <limits>

#include "base/Task.h"

namespace ScriptPlayer {
// Takes cards that go with what he has, rings the alarm clock over a crowd, and builds fences.
inline bool hasSense = false;

// Puts the gold into buildings and cards, as far as it goes.
Task<> Spend();

// Begins the next wave, leads the hero to the enemies, and ends when it or the battle is over, or when the guide asks
// something, or after so many seconds. Then another Fight ends the wave.
Task<> Fight(double longest = std::numeric_limits<double>::infinity());

// Both in turn until the battle is over.
Task<> FightOut();
}  // namespace ScriptPlayer
