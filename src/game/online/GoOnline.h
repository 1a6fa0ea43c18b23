#pragma once
// Connects the game to the cloud and the store of the open channel; without them it plays offline.
void GoOnline();
