#pragma once
// Which towers an enemy fears, as the design tables have it.
#include "game/config/Card.h"

// The cards for an empty slot whose towers hurt that enemy most, beyond their usual damage. An enemy that no element
// hurts comes in crowds: towers without an element answer it, by their wide explosions. Often one card, for bosses two.
std::vector<const Config::CardDataBase*> TowersAgainst(const std::string& enemy);
