#pragma once
// A short message over everything else, which goes by itself. A new one takes the place of the last.
#include <string>

void ShowQuickTip(const std::string& key);       // in the player's language
void ShowQuickTipText(const std::string& text);  // as it stands
