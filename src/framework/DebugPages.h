#pragma once
// The pages that every developer console has.
#include <utility>
#include <vector>

#include "framework/DebugConsole.h"

std::vector<std::pair<std::string, std::unique_ptr<DebugPage>>> BuiltInPages();
