// A cube that turns for a few seconds and goes: a test piece for shows and hides.
#include "base/Random.h"
#include "framework/EntityModule.h"

namespace {
class TestCube : public EntityLogic {
 public:
  void OnInit(Recyclable*) override {
    GetNode().SetPosition(Util::EngineRandom.InsideUnitCircle(Farthest));
    GetNode().SetRotation(Quat::FromEuler({0, Util::EngineRandom.Range(0.f, 360.f), 0}));
    lifeTime = Util::EngineRandom.Range(2.f, 5.f);
  }
  void OnShow(Recyclable*) override { currentLifeTime = 0; }
  void OnUpdate(float elapsed, float) override {
    constexpr float DegreesASecond = 45;
    GetNode().SetRotation(GetNode().Rotation() * Quat::FromEuler({0, DegreesASecond * elapsed, 0}));
    currentLifeTime += elapsed;
    if (currentLifeTime > lifeTime) EntityModule::HideEntity(*this);
  }

 private:
  static constexpr float Farthest = 10;     // metres from the middle
  float lifeTime = 2, currentLifeTime = 0;  // seconds
};
REGISTER(Component, TestCube);
}  // namespace
