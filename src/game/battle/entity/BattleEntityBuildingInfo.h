#pragma once
// The data with which buildings and the hero are shown: in battles on a build slot, on the hub island without one.
#include <string>

#include "framework/RecyclePool.h"

class BattleEntityPlaceHolder;
class EntityAffixHolderInfo;

struct BattleEntityBuildingInfo : Recyclable {
  Ref<BattleEntityPlaceHolder> holder;
  Ref<EntityAffixHolderInfo> affixHolder;  // that of the slot, whose cards the actor gets
  std::string actorName;                   // the row to use when the asset's own name has none

  template <class Slot>
  static Pooled<BattleEntityBuildingInfo> Create(Slot* slot, std::string_view actorName = {}) {
    auto info = Create(nullptr, actorName);
    info->holder = slot;
    if (slot) info->affixHolder = slot->affixHolder.get();
    return info;
  }
  static Pooled<BattleEntityBuildingInfo> Create(std::nullptr_t, std::string_view actorName) {
    auto info = RecyclePool::Take<BattleEntityBuildingInfo>();
    info->actorName = actorName;
    return info;
  }
  void Clear() override {
    holder = nullptr;
    affixHolder = nullptr;
    actorName.clear();
  }
};
