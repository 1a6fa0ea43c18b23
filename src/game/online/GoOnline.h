#pragma once
// Gives the rest of the game its cloud and its store, when the channel that was opened has them; else it plays offline.
void GoOnline();
