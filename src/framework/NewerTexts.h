#pragma once
// Downloaded texts that are newer than those of the game.
#include <map>
#include <string>

namespace Localization {
// Replaces or adds text files: paths by file name without extension. Each call replaces the one before.
void Replace(std::map<std::string, std::string> files);
}  // namespace Localization
