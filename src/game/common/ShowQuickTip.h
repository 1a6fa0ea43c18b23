#pragma once
// A short message over everything else, which goes by itself. A new one takes the place of the last.
#include <string>

// What the player wanted and cannot have sounds like it.
enum class QuickTip { Refusal, News };

void ShowQuickTip(const std::string& key, QuickTip kind = QuickTip::Refusal);       // in the player's language
void ShowQuickTipText(const std::string& text, QuickTip kind = QuickTip::Refusal);  // as it stands
