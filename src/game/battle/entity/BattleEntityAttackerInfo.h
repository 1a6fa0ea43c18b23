#pragma once
// The data with which walking actors are shown: enemies and summons.
#include "base/Math.h"
#include "framework/RecyclePool.h"

struct BattleEntityAttackerInfo : Recyclable {
  Vec3 bornPos;
  Quat bornRot;

  static Pooled<BattleEntityAttackerInfo> Create(Vec3 position, Quat rotation) {
    auto info = RecyclePool::Take<BattleEntityAttackerInfo>();
    info->bornPos = position;
    info->bornRot = rotation;
    return info;
  }
  void Clear() override { bornPos = {}, bornRot = {}; }
};
