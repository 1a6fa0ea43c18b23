#pragma once
// Rewarded advertisements.
#include <functional>
#include <string>

#include "base/Task.h"

// Asks before one, and offers to remove them. `videoKey` names the reward, and is the advertisement's tag. `onSuccess`
// runs once a video was watched to the end. An open question keeps its first arguments. Done when it is open.
Task<> ShowRewardVideoPanel(std::string videoKey, std::function<void()> onSuccess);

// Plays one. Calls `completed` once, with true when it was watched to the end.
void ShowIncentivizedAdForTag(const std::string& tag, std::function<void(bool)> completed);
