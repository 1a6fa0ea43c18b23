#include "game/common/LogicSystem.h"

void BaseBehaviourSingleton::StartOnce() {
  if (!std::exchange(IsStart, true)) Start();
}

void BehaviourSingleSystem::RegSingleton(BaseBehaviourSingleton& inst) { singletons.emplace_back(&inst); }

void BehaviourSingleSystem::UnRegSingleton(BaseBehaviourSingleton& inst) {
  std::erase(singletons, &inst);
  inst.Destroy();
}

// By index: a callback may make or remove others.
void BehaviourSingleSystem::Call(void (BaseBehaviourSingleton::*callback)()) {
  for (size_t i = 0; i < singletons.size(); i++)
    if (BaseBehaviourSingleton* inst = singletons[i].Get())
      Guarded("behaviour singleton", [&] { (inst->*callback)(); });
}

void BehaviourSingleSystem::OnUpdate() {
  Call(&BaseBehaviourSingleton::StartOnce);
  Call(&BaseBehaviourSingleton::Update);
}
void BehaviourSingleSystem::OnFixedUpdate() { Call(&BaseBehaviourSingleton::FixedUpdate); }
void BehaviourSingleSystem::OnLateUpdate() { Call(&BaseBehaviourSingleton::LateUpdate); }
void BehaviourSingleSystem::OnApplicationPause(bool isPause) {
  Call(isPause ? &BaseBehaviourSingleton::OnPause : &BaseBehaviourSingleton::OnResume);
}
void BehaviourSingleSystem::OnDestroy() { Call(&BaseBehaviourSingleton::Destroy); }
