#pragma once
// What hub and battle have in common when the player leaves them.
inline constexpr float MusicVolume = 0.3f;

// Music, windows, entities (also those still on their way) and the developer pages of the place.
void LeaveScene();
