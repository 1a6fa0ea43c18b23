#pragma once
// Reads a save document without loading the game in it.
#include <string>

#include "game/save/SaveFolder.h"

// A checksum of what the player would miss without this copy: a new day, restored energy and a walk on the island do
// not change it. "" for a document without a game: none of its battles was won and nothing bought, or it is damaged.
std::string ProgressChecksum(const std::string& document);
std::string ProgressChecksum(const SaveDocument& save);

// Its progress and when it was last played, for the player to recognize it.
std::string DescribeGame(const std::string& document);
