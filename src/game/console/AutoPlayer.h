#pragma once
// An automatic player: plays the running battle for scripts and measurements, fast and sensibly.
#include <limits>

#include "base/Task.h"

class BattleControl;
class BattleEntityPlaceHolder;

namespace AutoPlayer {
// Prefers cards that fit the owned ones, rings the alarm clock over a crowd, and builds fences and traps.
inline bool hasSense = false;
// The kind of tower that it builds, as a number of `Towers` in constants.table: 0 none, -1 any.
inline int towerKind = -1;
// The plain card of that kind, as `towerCard` there.
constexpr int TowerCard(int kind, int level) { return 1000 + 100 * kind + 10 * level; }
// Leaves the hero where it stands.
inline bool isStill = false;

// Spends the gold on buildings and cards.
Task<> Spend();

// Begins the next wave and leads the hero to the enemies. Ends with the wave or the battle, when the guide asks
// something, or after `longest` seconds; another Fight then continues the wave.
Task<> Fight(double longest = std::numeric_limits<double>::infinity());

// Both in turn until the battle is over.
Task<> FightOut();

// ---- For the steps of scripts
BattleControl& Battle();  // fails the step when there is none
// In place of the hand of cards in which a player would choose it.
void TakeCard(BattleEntityPlaceHolder& slot, int card);
}  // namespace AutoPlayer
