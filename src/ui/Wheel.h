#pragma once
// Scrolls the content under the mouse. Notches are counted to the right and away from the player.
#include "base/Math.h"

void TurnWheel(Vec2 at, Vec2 notches);  // a point of the screen, in layout units
