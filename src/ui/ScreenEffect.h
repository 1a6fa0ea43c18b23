#pragma once
// Effects above all windows: confetti for a reward, a burst on a button.
#include <string_view>

#include "base/Math.h"

class Node;

// Plays the effect of that name at a point of the screen; null when there is none. It is a node of the world on the
// layer `ui`, where a layout unit is a metre and y points up, and ends by itself like any other effect.
Node* ShowOnScreen(std::string_view effect, Vec2 at);
