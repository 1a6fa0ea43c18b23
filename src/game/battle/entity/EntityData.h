#pragma once
// Initial position, rotation and user data of an entity.
#include "base/Math.h"
#include "framework/RecyclePool.h"

struct EntityData : Recyclable {
  Vec3 Position;
  Quat Rotation;
  Pooled<Recyclable> UserData;

  static Pooled<EntityData> Create(Pooled<Recyclable> userData, Vec3 position = {}, Quat rotation = {}) {
    auto data = RecyclePool::Take<EntityData>();
    data->Position = position;
    data->Rotation = rotation;
    data->UserData = std::move(userData);
    return data;
  }
  void Clear() override { Position = {}, Rotation = {}, UserData = nullptr; }
};
