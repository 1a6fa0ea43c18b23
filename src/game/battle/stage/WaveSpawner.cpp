#include "game/battle/stage/WaveSpawner.h"

#include <algorithm>

#include "base/Random.h"
#include "game/battle/entity/BattleEntityAttackerInfo.h"
#include "game/battle/entity/EntityLoader.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/battle/stage/LevelDesign.h"
#include "game/common/GameConstant.h"
#include "game/config/Wave.h"

void WaveSpawner::Prepare(const Config::WaveDetail* wave) {
  spawnOnceBeanList.clear();
  if (!wave) return;
  for (const Config::SpawnOnceBean& plan : wave->WaveData) spawnOnceBeanList.push_back({&plan, plan.SpawnTime});
}

void WaveSpawner::HurryUp() {
  for (Group& group : spawnOnceBeanList) group.time = 0;
}

// One kind of each group a frame, so that a large group causes no visible hitch.
void WaveSpawner::CheckSpawn(float waveTime, const LevelDesign& places) {
  for (Group& group : spawnOnceBeanList)
    if (waveTime >= group.time && !group.plan->Enemys.empty()) SpawnNextKind(group, places);
  std::erase_if(spawnOnceBeanList, [](const Group& group) { return group.nextKind >= group.plan->Enemys.size(); });
}

void WaveSpawner::SpawnNextKind(Group& group, const LevelDesign& places) {
  const auto& [time, bornPoint, radius, enemies] = *group.plan;
  const BuildHolder* place = places.GetHolder(bornPoint);
  if (!place) {
    Log::Error("bornPoint {}不存在", bornPoint);
    group.nextKind = enemies.size();
    return;
  }
  const Config::EnemySpawnerBean& kind = enemies[group.nextKind++];
  for (int i = 0; i < kind.Num; i++)
    SpawnEnemy(kind.Id, place->GetNode().WorldPosition() + Util::EngineRandom.InsideUnitCircle(radius));
}

void WaveSpawner::SpawnEnemy(const std::string& actorName, Vec3 position) {
  std::erase_if(spawned, [](int id) { return !GameEntities().IsComing(id); });
  spawned.push_back(GameEntities().ShowEntity<EntityTargetable>(actorName, GameConstant::EntityGroup::Default, nullptr,
                                                                BattleEntityAttackerInfo::Create(position, {})));
}

int WaveSpawner::SpawningEnemyCount() const {
  return static_cast<int>(std::ranges::count_if(spawned, [](int id) { return GameEntities().IsComing(id); }));
}

Landings WaveSpawner::NextWaveEnemyInfo() const {
  Landings places;
  for (const Group& group : spawnOnceBeanList)
    for (const Config::EnemySpawnerBean& kind : group.plan->Enemys) places[group.plan->BornPoint][kind.Id] += kind.Num;
  return places;
}
