#pragma once
// Starts the game, which must not be running. FrameLoop::Reset ends it and allows a restart.
void StartGame();
