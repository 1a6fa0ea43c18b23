#pragma once
// Plays a rewarded advertisement. `completed` is told once whether the player watched it to the end.
#include <functional>
#include <string>

void ShowIncentivizedAdForTag(const std::string& tag, std::function<void(bool)> completed);
