#pragma once
// Brings the enemies of a wave onto the field. A wave is a list of groups; each has its time, its place and some kinds
// of enemies.
#include "base/Math.h"
#include "base/OrderedMap.h"
#include "game/config/Wave.h"

class LevelDesign;

// How many of each enemy come: by the name of their landing place, then by theirs.
using Landings = OrderedMap<std::string, OrderedMap<std::string, int>>;

class WaveSpawner {
 public:
  void Prepare(const Config::WaveDetail* wave);                // null: no further enemies
  void CheckSpawn(float waveTime, const LevelDesign& places);  // every frame of the wave
  void HurryUp();                                              // lets all groups come at once
  void SpawnEnemy(const std::string& actorName, Vec3 position);

  bool HasGroups() const { return !spawnOnceBeanList.empty(); }
  int SpawningEnemyCount() const;      // enemies that were spawned and are not shown yet
  Landings NextWaveEnemyInfo() const;  // with the remaining groups

 private:
  struct Group {
    const Config::SpawnOnceBean* plan;
    float time;  // seconds from the beginning of the wave
    size_t nextKind = 0;
  };
  void SpawnNextKind(Group& group, const LevelDesign& places);

  std::vector<Group> spawnOnceBeanList;
  std::vector<int> spawned;  // serial ids; those that were shown go with the next enemy
};
