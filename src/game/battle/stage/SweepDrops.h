#pragma once
// The drops of a run that the player has won before, without fighting it. The caller takes the price and gives the
// drops to the player: `equipment` holds ids of TbItemBaseInfo, since the pieces do not exist yet. Overwrites the
// stage, the waves and the drop plan in Run(), but no loot: not for use during a battle.
#include "game/battle/stage/BattleControl.h"

// The steps of such a run.
namespace SweepDrops {
// Sets up Run() as the stage's mode does for a battle: each call draws a new drop plan. Throws when the tables lack the
// stage. `difficulty` and `star` are those of the secret realm.
std::unique_ptr<BattleModeLogicBase> Begin(const StageInfo& stage, int difficulty, int star);
// Adds what the enemies of a wave drop to `loot`.
void KillAll(const Config::WaveDetail& wave, BattleControl::Loot& loot);
}  // namespace SweepDrops

struct SecretRealmSweepDropLogic {
  // Throws KeyNotFound when the tables lack it.
  static BattleControl::Loot SweepDrop(int chapter, int difficulty, int star);
};

struct TowerSweepDropLogic {
  // Waves 1 to `targetLevel`, at most those that the player has survived. Gives only the share `rewardRatio` of it all.
  static BattleControl::Loot SweepDrop(int targetLevel, float rewardRatio);
};
