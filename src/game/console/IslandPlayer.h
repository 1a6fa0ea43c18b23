#pragma once
// Plays on the island for scripts and measurements. Battles are fought by AutoPlayer.
#include <functional>

#include "base/Task.h"
#include "game/common/FirstStage.h"

class Node;

namespace IslandPlayer {
void StandAt(const Node& node);

// Closes the announcements of new features, and opens the gate to the stage's chapter. Fails the step when the stage
// stays closed.
Task<> GoToStage(StageInfo stage = FirstStage);

// From the island through the battle that `enter` asks for, and home with the loot. True when it was won.
Task<bool> Fight(std::function<void()> enter);
}  // namespace IslandPlayer
