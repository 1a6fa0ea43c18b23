#pragma once
// The player wants to close the game's window. False: the battle's towers and cards, or the price of its entry, would
// be lost, so a question is open, and its answer closes the game. A second try is no mistake and closes it at once.
bool MayCloseGame();
