#pragma once
// Shared by hub and battle.
inline constexpr float MusicVolume = 0.3f;

// Ends music, windows, entities (also those still loading) and the scene's developer pages.
void LeaveScene();
