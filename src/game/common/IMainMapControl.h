#pragma once
// The controller of the island, as its procedure sees it. The hub provides it; without the hub the scene is empty.
#include "base/Hook.h"
#include "framework/Procedure.h"
#include "framework/RecyclePool.h"

class IMainMapControl : public Recyclable {
 public:
  static inline Ref<IMainMapControl> Instance;  // null outside of the hub
  bool IsPlayAni = false;                       // the island shows something: controls wait until it is over
  bool IsChooseLevelShow = false;               // the stage choice is open

  virtual void OnEnter(ProcedureMachine& owner) = 0;
  virtual void OnUpdate([[maybe_unused]] float elapsed, [[maybe_unused]] float realElapsed) {}
  virtual void OnLeave(bool isShutdown) = 0;
};

inline Hook<Pooled<IMainMapControl>()> CreateMainMapControl;
