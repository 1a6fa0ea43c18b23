#pragma once
// Offers a monthly card where one would have helped: the normal one, to its owners the other one. False, without an
// offer, when the player has both.
bool CheckShowVip();
