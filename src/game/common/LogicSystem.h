#pragma once
// Systems that the application runs every frame beside components and procedures. The game has one of them, which runs
// the behaviour singletons: shared services with callbacks of their own that need no node in the world. So far no
// service needs it; the first one would derive from BehaviourSingleton.
#include "game/common/Singleton.h"

class ILogicSys : public ISingleton {
 public:
  virtual bool OnInit() { return true; }  // false: the system is left out
  virtual void OnStart() {}
  virtual void OnUpdate() {}
  virtual void OnFixedUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnApplicationPause([[maybe_unused]] bool isPause) {}  // false when the player comes back
  virtual void OnDestroy() {}
};
template <class T>
class BaseLogicSys : public Singleton<T, ILogicSys> {
 public:
  static bool HasInstance() { return BaseLogicSys::IsValid(); }
};

class BaseBehaviourSingleton : public ISingleton {
 public:
  virtual void Awake() {}
  virtual void Start() {}  // once, before the first update
  virtual void Update() {}
  virtual void FixedUpdate() {}
  virtual void LateUpdate() {}
  virtual void OnPause() {}
  virtual void OnResume() {}
  virtual void Destroy() {}

 private:
  friend class BehaviourSingleSystem;
  void StartOnce();
  bool IsStart = false;
};

class BehaviourSingleSystem : public BaseLogicSys<BehaviourSingleSystem> {
 public:
  void RegSingleton(BaseBehaviourSingleton& inst);
  void UnRegSingleton(BaseBehaviourSingleton& inst);

  void OnUpdate() override;
  void OnFixedUpdate() override;
  void OnLateUpdate() override;
  void OnApplicationPause(bool isPause) override;
  void OnDestroy() override;

 private:
  void Call(void (BaseBehaviourSingleton::*callback)());
  std::vector<Ref<BaseBehaviourSingleton>> singletons;  // in order of registration
};

template <class T>
class BehaviourSingleton : public Singleton<T, BaseBehaviourSingleton> {
 public:
  void Init() override {
    this->Awake();
    BehaviourSingleSystem::Instance().RegSingleton(*this);
  }
};
