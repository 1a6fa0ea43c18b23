#include "game/common/ShowQuickTip.h"

#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"

void ShowQuickTip(const std::string& key, QuickTip kind) { ShowQuickTipText(Localization::GetString(key), kind); }

void ShowQuickTipText(const std::string& text, QuickTip kind) {
  if (kind == QuickTip::Refusal) Audio::PlayInterface("sfx_ui_refuse");
  Windows::Show("UIQuickTips", text);
}
