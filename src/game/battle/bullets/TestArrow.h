#pragma once
// An arrow that falls as it flies, for trying out hits. It needs neither a weapon nor a row in a table.
#include <optional>

#include "engine/physics/PhysicsWorld.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/config/BattleEnums.h"

struct TestArrowValues {
  CampType attackerCampType = CampType::None;  // not hit by it
  uint32_t collisionLayer = MaskOf(static_cast<int>(Layer::targetable)) | MaskOf(static_cast<int>(Layer::ground));
  float gravity = 9.81f;
  Vec3 firePos, launchDir;  // launchDir in metres a second
};

struct TestArrowData : Recyclable, TestArrowValues {
  static Pooled<TestArrowData> Create(const TestArrowValues& values);
  void Clear() override { static_cast<TestArrowValues&>(*this) = {}; }
};

class TestArrow : public EntityLogic {
 public:
  void OnShow(Recyclable* userData) override;
  void OnUpdate(float elapsed, float realElapsed) override;

  // `launchDir` of the flatter arc to a point; none when out of range.
  static std::optional<Vec3> CalculateLaunchAngle(Vec3 from, Vec3 to, float initialSpeed, float gravity);

 private:
  bool HitCheck(Vec3 way);
  void OnHit();
  TestArrowData* arrowData = nullptr;  // valid while shown
  float timeElapsed = 0;
  QueryHit raycastHits[64];
  int hitCount = 0;
};
