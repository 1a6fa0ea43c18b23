#pragma once
// A short message over everything else, which closes by itself. A new one replaces the last.
#include <string>

// Refusal: the player cannot have or do what they wanted; it also plays a sound.
enum class QuickTip { Refusal, News };

void ShowQuickTip(const std::string& key, QuickTip kind = QuickTip::Refusal);       // in the player's language
void ShowQuickTipText(const std::string& text, QuickTip kind = QuickTip::Refusal);  // as it stands
