#pragma once
// Asks before a rewarded advertisement, and offers to remove them.
#include <functional>
#include <string>

#include "base/Task.h"

// `videoKey` names the reward, and is the advertisement's tag. `onSuccess` runs once a video was watched to the end. An
// open question keeps its first arguments. Done when it is open.
Task<> ShowRewardVideoPanel(std::string videoKey, std::function<void()> onSuccess);
