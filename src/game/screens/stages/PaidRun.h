#pragma once
// Shared by the windows that start paid runs, as a battle or swept. Nothing is charged for a run that cannot start.
#include <functional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "game/battle/stage/BattleControl.h"

enum class ResType;
class Label;

struct RunPrice {
  ResType type;
  int amount = 1;
};
using RunPrices = std::vector<RunPrice>;

bool CanPay(const RunPrices& prices);  // shows a tip for the first missing one
void Pay(const RunPrices& prices);

// Whether the battle's row exists, and the scene that it names; shows a tip otherwise.
bool HasScene(const std::string& sceneName);
template <class Row>
bool HasGround(const Row* row) {
  return HasScene(row ? row->StageSceneName : "");
}

// Whether the hero wears an affix banned in Sleepwalk and on the stairs; shows a dialog then.
bool IsBannedFromEndless();

// Gives the loot of a run that was won before, without a battle. `play` may throw: then nothing is paid. `count` raises
// the counters of the run. Goes on when the window is closed meanwhile.
Task<> Sweep(RunPrices prices, std::function<BattleControl::Loot()> play, std::function<void()> count);

// Replaces `start` by a button with the time left while the ranking of a mode is being settled. True in that time.
bool ShowSettling(const std::string& mode, Node& start, Node& toBeOpened, Label& timeLeft);

// Opens the ranking of a season, 0 for the running one. Its button is hidden unless HasRanking().
void ShowLeaderboard(const std::string& mode, int season = 0);
bool HasRanking();

// Counts a stage as won with the weapon that the hero wears.
void CountClearedStage();
