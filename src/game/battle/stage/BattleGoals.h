#pragma once
// The goals of a stage that depend on the hero's weapon, the buildings and the contracts of the running battle.
#include "game/config/Enums.h"

namespace BattleGoals {
bool IsLost(TaskConditionType goal);  // this battle can no longer reach it
bool HasTowers();                     // one at least was built, even if it was destroyed since
void GameWinDataCollect();            // records what a win has reached
}  // namespace BattleGoals
