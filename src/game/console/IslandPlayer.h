#pragma once
// A player on the island who knows where he wants to go, for scripts and measurements. His battles are fought by the
// ScriptPlayer.
#include <functional>

#include "base/Task.h"
#include "game/common/FirstStage.h"

class Node;

namespace IslandPlayer {
void StandAt(const Node& node);

// Reads what is new, and goes through the gate that still keeps him from the stage. Fails the step when it stays
// closed.
Task<> ComeTo(StageInfo stage = FirstStage);

// From the island through the battle that `enter` asks for, and home with the loot. True when it was won.
Task<bool> Fight(std::function<void()> enter);
}  // namespace IslandPlayer
