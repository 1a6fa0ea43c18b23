#pragma once
// The wheel of a mouse moves the content that lies under it, by notches to the right and away from the player.
#include "base/Math.h"

void TurnWheel(Vec2 at, Vec2 notches);  // a point of the screen, in layout units
