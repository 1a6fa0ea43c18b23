#pragma once
// Darkens the screen but for one control and tells what it is for, until the player uses it.
#include <functional>
#include <string>

#include "base/Math.h"

class RectTransform;

// `hintPos` is where the text stands, from the middle of the screen; `delayShow` is in seconds.
void ShowGuide(RectTransform* targetElement, Vec2 hintPos, std::function<void()> onTargetClicked, float delayShow,
               const std::string& tipText);
bool IsGuideShown();  // then nothing else can be touched
