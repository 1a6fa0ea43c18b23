#pragma once
// Texts that came later than the game itself.
#include <map>
#include <string>

namespace Localization {
// These files take the place of those of the same name, or join them: paths by name. Each call forgets the one before.
void Replace(std::map<std::string, std::string> files);
}  // namespace Localization
