#pragma once
// What a run that the player has won before would bring, without fighting it. Whoever asks has taken the price, and
// gives the finds to the player. The plan of the last battle is written over; its finds are not.
#include "game/battle/stage/BattleControl.h"

struct SecretRealmSweepDropLogic {
  // Throws KeyNotFound when the tables lack it.
  static BattleControl::Loot SweepDrop(int chapter, int difficulty, int star);
};

struct TowerSweepDropLogic {
  // Waves 1 to the target, at most those that the player has stood. Of everything only the share `rewardRatio` remains.
  static BattleControl::Loot SweepDrop(int targetLevel, float rewardRatio);
};
