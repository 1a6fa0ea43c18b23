#pragma once
// The battle that runs, as far as it has come. Who closes the game in it, or does not come back to it from another app,
// has given it up: the next start does that for him, from what stands here (GiveUpUnfinishedBattle in
// game/app/BattleProcedure.h).
#include <optional>

#include "game/common/StageInfo.h"
#include "game/player/GameDataBase.h"

struct BattleSoFar {
  StageInfo Stage;
  int Difficulty = 0, Star = 0;  // of the secret realm
  bool IsDecided = false;        // its result is written down; only what came afterwards stands here
  int Wave = 1, HeroDeaths = 0;
  int Enemies = 0, Fallen = 0;
  bool HasTowers = false;
  float Seconds = 0;  // inside waves that are over
  // What the player has done and found, and does not have yet.
  OrderedMap<TaskConditionType, int> Counted;
  std::vector<int> Equipment;      // item ids
  OrderedMap<int, int> Resources;  // amount by item id
  RECORD_HERE()
};

class UnfinishedBattleData : public GameDataBase {
 public:
  std::optional<BattleSoFar> Battle;  // none on the island

  void Set(std::optional<BattleSoFar> battle) {
    Battle = std::move(battle);
    SaveData();
  }

  using RecordBase = GameDataBase;
  RECORD_HERE()
};

UnfinishedBattleData& UnfinishedBattle();  // of the profile that runs
