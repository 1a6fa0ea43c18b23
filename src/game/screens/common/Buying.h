#pragma once
// Purchases: the store takes the money, the profile gets the goods. What was paid is delivered once, whatever happens
// between payment and save.
#include "base/Task.h"

// Buys one unit; false if not delivered. A failed payment shows a tip.
Task<bool> BuyProduct(std::string productId);

// Delivers paid products that were held up: the game ended, the store did not answer, or they had to wait for the next
// season. No id: all products.
Task<> DeliverPaid(std::string productId = "");
