#pragma once
// What every draw and every exchange of the wishing window does: ask whether it may be, pay and give in one step, show
// what came. Free functions with copies: whoever closes the window meanwhile has his things all the same.
#include <string>
#include <vector>

#include "base/Task.h"

struct DrawOrder {
  enum Payment { Coins, Free, Video };
  std::string poolKey;
  int count = 1;
  int price = 0;  // for all of them, in coins
  Payment payment = Coins;
};

// The window shows all pools anew a moment after the result covers it, so that nobody sees the numbers jump.
Task<> Draw(DrawOrder order);

// Price and things go into one file: a game that is killed has both or neither.
void SaveAtOnce();

// Things of the bag, by their running ids, that were just got for foil or for draws.
Task<> ShowExchanged(std::vector<int> itemIds);
