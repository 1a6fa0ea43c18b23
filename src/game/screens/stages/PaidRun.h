#pragma once
// What the ways into the night have in common: a run costs something, into its battle or swept without one. Nothing is
// paid for what cannot be had.
#include <functional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "game/battle/stage/BattleControl.h"
#include "game/config/Enums.h"

class Label;

struct RunPrice {
  ResType type;
  int amount = 1;
};
using RunPrices = std::vector<RunPrice>;

bool CanPay(const RunPrices& prices);  // tells the player what is missing first
void Pay(const RunPrices& prices);

// Whether the battle's row exists, and the scene that it names; tells the player when he cannot go there.
bool HasScene(const std::string& sceneName);
template <class Row>
bool HasGround(const Row* row) {
  return HasScene(row ? row->StageSceneName : "");
}

// Sleepwalk and the stairs are closed to who wears certain affixes; tells the player so.
bool IsBannedFromEndless();

// Plays a run that was won before without its battle, and gives what it brings. `play` may throw: then nothing is paid.
// `count` raises the counters of the run. Goes on when the window is closed meanwhile.
Task<> Sweep(RunPrices prices, std::function<BattleControl::Loot()> play, std::function<void()> count);

// While the ranking of a mode is counted nobody starts there: a button with the time left takes the place of `start`.
// True in that time.
bool ShowSettling(const std::string& mode, Node& start, Node& toBeOpened, Label& timeLeft);

// Opens the ranking of the running season. Its button is only shown while there is one to reach.
void ShowRanking(const std::string& mode);
bool HasRanking();

// As after a battle that was won with the weapon that the hero wears.
void CountClearedStage();
