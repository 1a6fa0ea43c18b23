#pragma once
// Developer commands for a running battle: the buttons of this page, and single keys.
#include "framework/DebugConsole.h"

class BattleDebuggerWindows : public ButtonPage {
 public:
  BattleDebuggerWindows();
  void Draw() override;

  // Once a frame: K, T, S and Q act when they are pressed while the console is visible.
  static void ReadKeys();
};
