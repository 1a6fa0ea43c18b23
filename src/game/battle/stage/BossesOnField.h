#pragma once
#include <vector>

#include "game/battle/stage/BattleControl.h"

// The living bosses of the running battle, in the order of their arrival.
inline std::vector<EntityTargetable*> BossesOnField() {
  std::vector<EntityTargetable*> bosses;
  if (!BattleControl::Instance) return bosses;
  for (const auto& [id, enemy] : BattleControl::Instance->EnemyDicts())
    if (enemy && !enemy->IsDead && enemy->logicTag.HasSubTag(SubEntityTypeTag::Boss)) bosses.push_back(enemy.Get());
  return bosses;
}
