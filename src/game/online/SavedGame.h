#pragma once
// What the text of a save document says about the game in it, before anybody goes on with it.
#include <string>

// Equal for two copies between which a player would miss nothing: a new day, energy that comes back and a look around
// the island make no other game. "" for a document without a game: none of its battles was won and nothing bought, or
// it is damaged.
std::string MarkOfGame(const std::string& document);

// How far it has come, and when somebody last played it, so that its player knows it again.
std::string DescribeGame(const std::string& document);
