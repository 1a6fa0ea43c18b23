#include "game/battle/bullets/TestArrow.h"

#include <cmath>
#include <span>

#include "game/battle/bullets/BattleEntityBullet.h"

REGISTER(Component, TestArrow);

Pooled<TestArrowData> TestArrowData::Create(const TestArrowValues& values) {
  auto data = RecyclePool::Take<TestArrowData>();
  static_cast<TestArrowValues&>(*data) = values;
  return data;
}

void TestArrow::OnShow(Recyclable* userData) {
  timeElapsed = 0;
  arrowData = dynamic_cast<TestArrowData*>(userData);
  if (!arrowData) {
    Log::Error("Arrow data is invalid.");
    return EntityModule::HideEntity(*this);
  }
  GetNode().SetWorldPosition(arrowData->firePos);
}

void TestArrow::OnUpdate(float elapsed, float) {
  constexpr float LifeTime = 5;
  if (elapsed <= 0) return;
  timeElapsed += elapsed;
  const Vec3 fall{0, -arrowData->gravity * timeElapsed, 0}, way = (arrowData->launchDir + fall) * elapsed;
  if (HitCheck(way)) OnHit();
  if (!Available()) return;
  const Vec3 next = GetNode().WorldPosition() + way;
  GetNode().LookAt(next);
  GetNode().SetWorldPosition(next);
  if (timeElapsed > LifeTime) EntityModule::HideEntity(*this);
}

bool TestArrow::HitCheck(Vec3 way) {
  constexpr float radius = 0.1f;
  hitCount = Physics::World().Sweep(GetNode().WorldPosition(), way.Normalized(), way.Length(), radius,
                                    {arrowData->collisionLayer}, raycastHits);
  return hitCount > 0;
}

void TestArrow::OnHit() {
  for (const QueryHit& touched : std::span(raycastHits, static_cast<size_t>(hitCount))) {
    if (Physics::World()[touched.collider].layer != static_cast<int>(Layer::targetable))
      return EntityModule::HideEntity(*this);
    EntityTargetable* target = TouchedActor(touched.collider);
    if (!target || target->campType == arrowData->attackerCampType) continue;
    auto hit = DamageInfo::Create(nullptr, target);
    hit->Damage = 1;
    hit->hitPosition = touched.point;
    hit->hitDir = -touched.normal;
    target->TakeDamage(std::move(hit));
    return EntityModule::HideEntity(*this);
  }
}

std::optional<Vec3> TestArrow::CalculateLaunchAngle(Vec3 from, Vec3 to, float initialSpeed, float gravity) {
  const Vec3 way = to - from;
  if (gravity <= 0) return way.Normalized() * initialSpeed;
  const float distance = way.OnGround().Length(), square = initialSpeed * initialSpeed;
  const float reach = square * square - gravity * (2 * way.y * square + gravity * distance * distance);
  if (reach < 0) return std::nullopt;
  const float angle = Atan2(square - std::sqrt(reach), gravity * distance);
  return way.OnGround().Normalized() * (initialSpeed * std::cos(angle)) + Vec3{0, initialSpeed * std::sin(angle), 0};
}
