#include "game/common/ShowQuickTip.h"

#include "engine/audio/Audio.h"
#include "framework/Windows.h"

static void Show(const std::string& text, bool isKey, QuickTip kind) {
  if (kind == QuickTip::Refusal) Audio::PlayInterface("sfx_ui_refuse");
  Windows::Show("UIQuickTips", text, isKey);
}

void ShowQuickTip(const std::string& key, QuickTip kind) { Show(key, true, kind); }
void ShowQuickTipText(const std::string& text, QuickTip kind) { Show(text, false, kind); }
