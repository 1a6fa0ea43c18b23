#pragma once
// Short announcements during a battle. The window finds out itself whether the battle was won or lost.
#include "framework/Windows.h"
#include "game/config/BattleEnums.h"

inline void ShowWaveStartTip(int wave) { Windows::Show("UIWaveTips", wave, BattleStatusType::InBattle); }
inline void ShowWaveEndTip(int wave) { Windows::Show("UIWaveTips", wave, BattleStatusType::Prepare); }
inline void ShowGameWinTip() { Windows::Show("UIWaveTips", -1, BattleStatusType::InBattle); }
inline void ShowGameFailTip() { Windows::Show("UIWaveTips", -1, BattleStatusType::InBattle); }
