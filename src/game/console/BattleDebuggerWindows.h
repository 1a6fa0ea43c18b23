#pragma once
// What a developer does to a running battle: by the buttons of this page, and by single keys.
#include "framework/DebugConsole.h"

class BattleDebuggerWindows : public ButtonPage {
 public:
  BattleDebuggerWindows();
  void Draw() override;

  // Once a frame: K, T, S and Q act in the moment in which they are pressed, while the console is there.
  static void ReadKeys();
};
