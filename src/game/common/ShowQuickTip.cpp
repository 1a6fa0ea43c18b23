#include "game/common/ShowQuickTip.h"

#include "framework/Localization.h"
#include "framework/Windows.h"

void ShowQuickTip(const std::string& key) { ShowQuickTipText(Localization::GetString(key)); }

void ShowQuickTipText(const std::string& text) { Windows::Show("UIQuickTips", text); }
