#pragma once
// Short announcements across a battle. That of its end says by itself whether it is won.
#include "framework/Windows.h"
#include "game/config/BattleEnums.h"

inline void ShowWaveStartTip(int wave) { Windows::Show("UIWaveTips", wave, BattleStatusType::InBattle); }
inline void ShowWaveEndTip(int wave) { Windows::Show("UIWaveTips", wave, BattleStatusType::Prepare); }
inline void ShowGameWinTip() { Windows::Show("UIWaveTips", -1, BattleStatusType::InBattle); }
inline void ShowGameFailTip() { Windows::Show("UIWaveTips", -1, BattleStatusType::InBattle); }
