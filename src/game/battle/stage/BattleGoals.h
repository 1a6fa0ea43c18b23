#pragma once
// The goals of a stage that depend on the hero's weapon, the buildings and the contracts of the running battle.
#include <string>

enum class TaskConditionType;

// By the name of the building; None for other buildings.
enum class TowerKind { None, Bow, Bolt, Cannon, Magic, Machinegun };
TowerKind TowerKindOf(const std::string& buildingName);

namespace BattleGoals {
bool HasTowers();           // one at least was built, even if it was destroyed since
void GameWinDataCollect();  // records what a win has reached
}  // namespace BattleGoals
