#pragma once
// What defeated enemies leave behind. The mode says how much a stage (or each wave) gives; the plan spreads it over the
// enemies to come: each has chances of its own (TbEnemyExpWeight), which the plan scales so that all of them together
// meet the targets.
#include "base/OrderedMap.h"
#include "game/common/WeightedList.h"
#include "game/config/Actor.h"
#include "game/config/Wave.h"

enum class ResType;

namespace Config {
struct ResMap;
}

struct ResCountBean {
  ::ResType ResType{};
  int ResNumber = 0;
  bool operator==(const ResCountBean&) const = default;
};

// How much of a resource is dropped at once: random, and raised by the factors of wave and stage as far as its row
// allows. `times` multiplies it before it is rounded.
int RollDropAmount(const Config::ResMap& res, float ofWave, float ofStage = 0, int times = 1);

inline float ShareOf(int part, int whole) {  // 0 to 1
  return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 0;
}

class DropPlan {
 public:
  // ---- The targets: set these, then call CalculateDrop
  std::vector<int> ItemDropRankList;  // of equipment
  bool hasAllTires = false;           // normal enemies drop equipment of the rare tiers, too
  float DropNumberTimes = 0;          // raises amounts of resources
  int targetDrops = 0;                // pieces of equipment from normal enemies
  int expResDropCount = 0;            // normal enemies with resources
  int extraExpResDropCount = 0;       // enemies with the resource of an activity
  int bossDropCount = 0, bossDropResCount = 0;
  OrderedMap<int, int> bossDropRule;  // weights by number of pieces of the rare tiers
  std::vector<std::string> normalDropPool, upDropPool;
  float upDropRate = 0;  // chance that a boss's piece comes from upDropPool

  // The enemies to come, and what they would give by their own chances.
  struct Enemies {
    int count = 0, normalCount = 0;
    float resources = 0, equipment = 0, extra = 0;
    void Add(const Config::WaveDetail& wave);
    void Add(const std::vector<Config::EnemySpawnerBean>& group);
  };
  void CalculateDrop(const Enemies& enemies);
  WeightedList<int> BossDropRuleWeightedList;  // bossDropRule
  // The factors of drop chances that follow.
  float equipDropRateTimesAdpter = 0, resDropRateTimesAdpter = 0, extraResDropRateTimesAdpter = 0;
  static constexpr float BASE_EXTRA_DROP_RATE = 0.05f;  // of every enemy, times extraResDropRateTimesAdpter

  // ---- A defeat: counts the enemy, and returns its drops. `ofWave` raises amounts of resources.
  struct Drops {
    std::vector<int> equipment;  // item ids; 0 for a piece of a boss that no pool has
    std::vector<ResCountBean> resources;
  };
  Drops CountBoss(const std::string& enemyName, float ofWave);
  Drops CountNormalEnemy(const std::string& enemyName, float ofWave);
  int CalcNormalDropEquipId(const std::string& enemyName);  // item id; 0 for none
  float CalculateAdjustedProbability(float baseProbability) const;
  std::vector<ResCountBean> CalcDropResItemId(const std::string& enemyName, float ofWave);
  std::vector<int> CalcBossDropEquipIds();

  // ---- So far
  int totalNormalEnemies = 0;  // of the plan
  int enemiesNormalKilled = 0, enemiesBossKilled = 0;
  int EquipDropCount = 0, ResDropCount = 0;  // of normal enemies
  int remainingNormalEnemies() const { return totalNormalEnemies - enemiesNormalKilled; }
  float normalProgress = 0;   // 0 to 1: the share of the normal enemies that has fallen
  void ResetWaveDropStats();  // before a wave with a plan of its own
};
