#pragma once
// The window of the tooltips, open during the hub and battles.
#include "framework/Windows.h"

inline void ShowTipPanelRoot() { Windows::Show("UITipPanelRoot"); }
inline void HideTipPanelRoot() { Windows::Close("UITipPanelRoot"); }
