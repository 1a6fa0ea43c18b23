#pragma once
// The progress of the running battle. When the game is closed during it, or killed in the background, the battle counts
// as given up: the next start settles it from this record (GiveUpUnfinishedBattle in game/app/BattleProcedure.h).
#include <optional>

#include "game/common/StageInfo.h"
#include "game/save/GameDataBase.h"

enum class TaskConditionType;

struct BattleSnapshot {
  StageInfo Stage;
  int Difficulty = 0, Star = 0;  // of the secret realm
  bool IsDecided = false;        // its result is saved; this record holds only what came afterwards
  int Wave = 1, HeroDeaths = 0;
  int Enemies = 0, Fallen = 0;
  bool HasTowers = false;
  float Seconds = 0;  // spent in finished waves
  // Progress and loot that are not in the profile yet.
  OrderedMap<TaskConditionType, int> Counted;
  std::vector<int> Equipment;      // item ids
  OrderedMap<int, int> Resources;  // amount by item id
  RECORD_DECLARE()
};

class UnfinishedBattleData : public GameDataBase {
 public:
  std::optional<BattleSnapshot> Battle;  // none on the island

  void Set(std::optional<BattleSnapshot> battle) {
    Battle = std::move(battle);
    SaveData();
  }

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

UnfinishedBattleData& UnfinishedBattle();  // of the current profile
