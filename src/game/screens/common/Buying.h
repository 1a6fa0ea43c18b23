#pragma once
// Money for goods: the store takes the one, the profile gets the other. What was paid is delivered once, whatever
// happens between payment and save.
#include "base/Task.h"

// One unit; false when the player does not have it now, which he is told.
Task<bool> BuyProduct(std::string productId);

// What was paid and could not be delivered, since the game ended, the store fell silent, or no season ran that it is
// for. No id: all products.
Task<> DeliverPaid(std::string productId = "");
