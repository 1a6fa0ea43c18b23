#pragma once
// Begins the game in a world without one; FrameLoop::Reset ends it, and it can begin again.
void StartGame();
