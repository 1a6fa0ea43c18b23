#pragma once
// Plays a rewarded advertisement. Calls `completed` once, with true when it was watched to the end.
#include <functional>
#include <string>

void ShowIncentivizedAdForTag(const std::string& tag, std::function<void(bool)> completed);
